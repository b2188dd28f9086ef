import type { Feature } from '../core/feature';

/** Where wind and sea can't reach the boat. */
export const feature: Feature = {
  cardViews: [
    {
      id: 'protection',
      order: 10,
      view: async () => (await import('./protection/ProtectionInCard')).ProtectionInCard,
    },
  ],
};
