import type { Feature } from '../core/feature';

/** Prepares the program for a passage without a network. */
export const feature: Feature = {
  panels: [
    {
      id: 'offline',
      place: 'settings:offline',
      order: 0,
      view: async () => (await import('./OfflinePanel')).OfflinePanel,
    },
    {
      id: 'routeTiles',
      place: 'settings:charts',
      order: 1.7,
      view: async () => (await import('./RouteTilesPanel')).RouteTilesPanel,
    },
  ],
};
