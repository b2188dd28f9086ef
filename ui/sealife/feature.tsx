import { FishSymbol } from 'lucide-react';
import type { Feature } from '../core/feature';
import { fishingLayer } from './texts';

/** What may bite, and what lives in the sea around the boat. */
export const feature: Feature = {
  layers: [
    {
      id: 'fishing',
      order: 46,
      switch: {
        key: 'showFishingZones',
        category: 'fishing',
        order: 1,
        icon: FishSymbol,
        colour: '#22d3ee',
        label: fishingLayer.layer,
        tooltip: fishingLayer.tooltip,
        hint: fishingLayer.hint,
      },
      view: async () => (await import('./fishing/FishingLayer')).FishingLayer,
    },
  ],
  panels: [
    {
      id: 'fishing',
      place: 'chart',
      order: 31,
      icon: FishSymbol,
      label: fishingLayer.layer,
      width: 340,
      switch: 'showFishingZones',
      view: async () => (await import('./fishing/FishingZonesPanel')).FishingZonesPanel,
    },
  ],
};
