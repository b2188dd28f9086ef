import { Anchor, MapPinned } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginPoi, useNewPoi } from './own/useNewPoi';
import { layers, ownPlaces } from './texts';

/** Harbours, anchorages, and the sailor's own places. */
export const feature: Feature = {
  layers: [
    {
      id: 'pilotGuide',
      order: 16,
      switch: {
        key: 'showSeaSeek',
        category: 'navigation',
        order: 3,
        icon: Anchor,
        colour: '#4ade80',
        label: layers.pilotGuide,
        tooltip: layers.pilotGuideTooltip,
        hint: layers.pilotGuideHint,
      },
      view: async () => (await import('./pilot/SeaSeekLayer')).SeaSeekLayer,
    },
  ],
  panels: [
    {
      id: 'newPoi',
      place: 'chart',
      order: 21,
      useShown: () => useNewPoi((s) => s.at !== null),
      view: async () => (await import('./own/CustomPoiForm')).NewPoi,
    },
  ],
  menu: [{ order: 4, label: ownPlaces.add, icon: MapPinned, choose: beginPoi }],
};
