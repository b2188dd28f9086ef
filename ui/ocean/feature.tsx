import { Waves } from 'lucide-react';
import type { Feature } from '../core/feature';
import { layers } from './texts';

/** Where the water goes and how high it stands. */
export const feature: Feature = {
  layers: [
    {
      id: 'tideHeight',
      order: 32,
      switch: {
        key: 'showTideHeight',
        category: 'currents',
        order: 7,
        icon: Waves,
        colour: '#38bdf8',
        label: layers.tideHeight,
        tooltip: layers.tideHeightTooltip,
        hint: layers.tideHeightHint,
      },
      view: async () => (await import('./tides/TideHeightOverlay')).TideHeightOverlay,
    },
  ],
  panels: [
    {
      id: 'tideHeight',
      place: 'legends',
      order: 20,
      switch: 'showTideHeight',
      view: async () => (await import('./tides/TideHeightPanel')).TideHeightPanel,
    },
  ],
};
