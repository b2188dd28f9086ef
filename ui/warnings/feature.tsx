import { MessageSquareWarning } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { nav } from './texts';

/** What the coast stations tell of dangers at sea. */
export const feature: Feature = {
  layers: [
    {
      id: 'navWarnings',
      order: 59,
      switch: {
        key: 'showNavWarnings',
        category: 'safety',
        order: 2,
        icon: MessageSquareWarning,
        colour: '#f97316',
        label: nav.navWarnings,
        tooltip: nav.navWarningsTooltip,
      },
      view: async () => (await import('./inForce/NavWarningsLayer')).NavWarningsLayer,
    },
  ],
  panels: [
    {
      id: 'navWarnings',
      place: 'chart',
      order: 59,
      switch: 'showNavWarnings',
      view: async () => (await import('./NavWarningsPanel')).NavWarningsPanel,
    },
  ],
  session: [beginLater(async () => (await import('./inForce/loadNavWarnings')).openNavWarnings)],
};
