/*
 * Registers the briefing as data for the app: two tabs, and panels that are tied to them by
 * `place`, which repeats a tab's id after `tab:`. The panels and the session's work sit behind
 * dynamic imports, so their code isn't loaded along with this list.
 */
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { forPassageAhead } from '../planning/routes/forActiveRoute';
import { useHasPassage } from '../planning/routes/useUserRoutes';
import { tabs } from './texts';

/** The briefing before departure: whether to leave, and why. */
export const feature: Feature = {
  session: [beginLater(async () => (await import('./useTicks')).followTicks)],
  tabs: [
    { id: 'route/briefing', order: 5, label: tabs.briefing, keepsWorking: true }, // the whole briefing
    { id: 'route/weather/briefing', order: 2, label: tabs.briefing, useShown: useHasPassage }, // its short form
  ],
  panels: [
    {
      id: 'noRouteToBrief',
      place: 'tab:route/briefing',
      order: 1,
      // Needed because this tab, unlike the short form's, has no `useShown` of its own and so is
      // there without a passage too.
      useShown: () => !useHasPassage(),
      view: async () => (await import('../planning/routes/NoRoute')).NoRoute,
    },
    {
      id: 'passageBriefing',
      place: 'tab:route/briefing',
      order: 2,
      view: async () => forPassageAhead((await import('./PassageBriefingPanel')).PassageBriefingPanel),
    },
    {
      id: 'departureBriefing',
      place: 'tab:route/weather/briefing',
      order: 1,
      view: async () => forPassageAhead((await import('./DepartureBriefingPanel')).DepartureBriefingPanel),
    },
  ],
};
