import type { Feature } from '../core/feature';
import { openAnchorAlarm, useAnchorAlarm } from './anchor/useAnchorAlarm';
import { MobButton } from './mob/MobButton';
import { MobPanel } from './mob/MobPanel';
import { openManOverboard, useManOverboard } from './mob/useManOverboard';

/** Whatever has to wake or call somebody. What answers to a man overboard loads at the start, unlike other views. */
export const feature: Feature = {
  layers: [
    {
      id: 'anchorWatch',
      order: 65,
      useShown: () => useAnchorAlarm((s) => s.anchor !== null),
      view: async () => (await import('./anchor/AnchorWatchLayer')).AnchorWatchLayer,
    },
    {
      id: 'mobSearch',
      order: 66,
      useShown: () => useManOverboard((s) => s.event !== null),
      view: async () => (await import('./mob/MobSearchLayer')).MobSearchLayer,
    },
  ],
  panels: [
    {
      id: 'anchorButton',
      place: 'top-bar',
      order: 30,
      view: async () => (await import('./anchor/AnchorButton')).AnchorButton,
    },
    {
      id: 'anchor',
      place: 'chart',
      order: 101,
      useShown: () => useAnchorAlarm((s) => s.isPanelOpen),
      view: async () => (await import('./anchor/AnchorAlarmPanel')).AnchorAlarmPanel,
    },
    { id: 'mobButton', place: 'chart-buttons', order: 1, view: async () => MobButton },
    {
      id: 'mob',
      place: 'chart',
      order: 100,
      useShown: () => useManOverboard((s) => s.event !== null && s.isPanelOpen),
      view: async () => MobPanel,
    },
  ],
  session: [openManOverboard, openAnchorAlarm],
};
