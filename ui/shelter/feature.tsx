/*
 * Registers the shelter functions with the app as one plain object: a chart layer, a tab, panels,
 * a card view and session tasks. Small hooks for visibility, figure and alarm are imported at
 * once, while views and session tasks are imported when their functions are called. The panel at
 * anchor and `followAnchorage` don't call each other; they share the `useAtAnchor` store, which
 * the task writes and the panel's hooks read.
 */
import { ShieldCheck, Umbrella } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { useOverlays } from '../core/session/overlays';
import { dismissAnchorage, useIsAnchoragePanelShown, useProtectionFigure } from './atAnchor/useAtAnchor';
import { hasDangerAhead, useShelterSearch } from './search/useShelterSearch';
import { shelter } from './texts';

/** Protection from wind and sea: how an anchorage is sheltered, and where to find shelter from a danger ahead. */
export const feature: Feature = {
  layers: [
    {
      id: 'shelterRoute',
      order: 55,
      name: shelter.layer,
      useShown: () => useOverlays((s) => s.showShelterRoute),
      view: async () => (await import('./search/ShelterSearchLayer')).ShelterSearchLayer,
    },
  ],
  tabs: [
    {
      id: 'shelter',
      order: 8,
      icon: Umbrella,
      label: shelter.tab,
      description: shelter.tabDesc,
      // The selector reduces the search's state to the alarm.
      useAlarm: () => useShelterSearch(hasDangerAhead),
    },
  ],
  panels: [
    {
      id: 'shelter',
      place: 'tab:shelter',
      order: 1,
      view: async () => (await import('./search/ShelterPanel')).ShelterPanel,
    },
    {
      id: 'shelterSettings',
      place: 'settings:general',
      order: 20,
      view: async () => (await import('./search/ShelterRouteSettings')).ShelterRouteSettings,
    },
    {
      id: 'atAnchor',
      place: 'chart',
      order: 5,
      icon: ShieldCheck,
      label: shelter.atAnchor,
      width: 360,
      useShown: useIsAnchoragePanelShown,
      useFigure: useProtectionFigure,
      close: dismissAnchorage,
      // Closing only sets `isDismissed`, which hides the panel through `useShown`;
      // `followAnchorage` goes on updating the scores.
      view: async () => (await import('./atAnchor/AtAnchorPanel')).AtAnchorPanel,
    },
  ],
  cardViews: [
    {
      id: 'protection',
      order: 10,
      view: async () => (await import('./protection/ProtectionInCard')).ProtectionInCard,
    },
  ],
  session: [
    beginLater(async () => (await import('./atAnchor/followAnchorage')).followAnchorage),
    beginLater(async () => (await import('./search/followShelters')).followShelters),
    beginLater(async () => (await import('./search/fetchHarboursDaily')).fetchHarboursDaily),
  ],
};
