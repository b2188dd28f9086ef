/*
 * Registers a session task and two settings pages, whose modules are imported only when they are
 * called for.
 */
import type { Feature } from '../core/feature';

/** Prepares the program for a passage without a network. */
export const feature: Feature = {
  session: [
    () => {
      const ended = import('./keepOnDevice').then(({ keepOnDevice }) => keepOnDevice());
      // If the session ends before the import has finished, the end function runs as soon as it
      // exists.
      return () => void ended.then((end) => end());
    },
  ],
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
