import { ShieldAlert, Tornado, WavesArrowUp } from 'lucide-react';
import type { Feature } from '../core/feature';
import { cycloneLayer, leeShoreLayer, steepSeaLayer } from './texts';

/** Dangers of the sea that come and go. */
export const feature: Feature = {
  layers: [
    {
      id: 'leeShore',
      order: 31,
      switch: {
        key: 'showLeeShore',
        category: 'safety',
        order: 7,
        icon: ShieldAlert,
        colour: '#ef4444',
        label: leeShoreLayer.layer,
        tooltip: leeShoreLayer.tooltip,
        hint: leeShoreLayer.hint,
      },
      view: async () => (await import('./leeShore/LeeShoreOverlay')).LeeShoreOverlay,
    },
    {
      id: 'windAgainstCurrent',
      order: 78,
      switch: {
        key: 'showWindAgainstCurrent',
        category: 'currents',
        order: 8,
        icon: WavesArrowUp,
        colour: '#f59e0b',
        label: steepSeaLayer.layer,
        tooltip: steepSeaLayer.tooltip,
        hint: steepSeaLayer.hint,
      },
      view: async () => (await import('./steepSea/WindAgainstCurrentOverlay')).WindAgainstCurrentOverlay,
    },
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
