import { Tornado } from 'lucide-react';
import type { Feature } from '../core/feature';
import { cycloneLayer } from './texts';

/** Dangers of the sea that come and go. */
export const feature: Feature = {
  layers: [
    {
      id: 'cyclones',
      order: 29,
      switch: {
        key: 'showTropicalCyclones',
        category: 'safety',
        order: 8,
        icon: Tornado,
        colour: '#f87171',
        label: cycloneLayer.layer,
        tooltip: cycloneLayer.tooltip,
      },
      view: async () => (await import('./cyclones/CycloneLayer')).CycloneLayer,
    },
  ],
  panels: [
    {
      id: 'cyclones',
      place: 'legends',
      order: 30,
      switch: 'showTropicalCyclones',
      view: async () => (await import('./cyclones/CycloneLegend')).CycloneLegend,
    },
  ],
};
