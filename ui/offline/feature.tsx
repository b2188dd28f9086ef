import type { Feature } from '../core/feature';

/** Gets the boat ready for a passage without a network. */
export const feature: Feature = {
  panels: [
    {
      id: 'offline',
      place: 'settings:offline',
      order: 0,
      view: async () => (await import('./OfflinePanel')).OfflinePanel,
    },
  ],
};
