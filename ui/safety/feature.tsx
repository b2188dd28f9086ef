import type { Feature } from '../core/feature';
import { MobButton } from './mob/MobButton';
import { MobPanel } from './mob/MobPanel';
import { openManOverboard, useManOverboard } from './mob/useManOverboard';

/** Whatever has to wake or call somebody. What answers to a man overboard loads at the start, unlike other views. */
export const feature: Feature = {
  layers: [
    {
      id: 'mobSearch',
      order: 66,
      useShown: () => useManOverboard((s) => s.event !== null),
      view: async () => (await import('./mob/MobSearchLayer')).MobSearchLayer,
    },
  ],
  panels: [
    { id: 'mobButton', place: 'chart-buttons', order: 1, view: async () => MobButton },
    {
      id: 'mob',
      place: 'chart',
      order: 100,
      useShown: () => useManOverboard((s) => s.event !== null && s.isPanelOpen),
      view: async () => MobPanel,
    },
  ],
  session: [openManOverboard],
};
