import { ChartNoAxesColumn } from 'lucide-react';
import type { Feature } from '../core/feature';
import { indicesLayer } from './texts';

/** What the coming months may bring, and where the sea is unusually warm. */
export const feature: Feature = {
  layers: [
    {
      id: 'climateIndices',
      order: 73,
      switch: {
        key: 'showClimateIndices',
        category: 'weather',
        order: 21,
        icon: ChartNoAxesColumn,
        colour: '#fbbf24',
        label: indicesLayer.layer,
        tooltip: indicesLayer.tooltip,
      },
      view: async () => (await import('./indices/ClimateZoneOverlay')).ClimateZoneOverlay,
    },
  ],
  panels: [
    {
      id: 'climateIndices',
      place: 'legends',
      order: 90, // it explains nothing on the chart, so it comes last
      switch: 'showClimateIndices',
      view: async () => (await import('./indices/ClimateIndicesLegend')).ClimateIndicesLegend,
    },
  ],
};
