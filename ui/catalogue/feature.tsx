import type { Feature } from '../core/feature';
import { useSidebar } from '../core/session/useSidebar';
import { syncCatalogUrl } from './syncCatalogUrl';
import { tabs } from './texts';
import { NO_HARBOURS_ALONG, useHarboursAlong } from './useHarboursAlong';
import { PASSAGES_TAB, useSelectedPassageRoute, VOYAGES_TAB } from './useSelectedPassageRoute';

/**
 * Whether the open voyage is drawn. It is hidden while the tab with the sailor's own routes is open. The code calls a voyage a
 * "davivu".
 */
function useVoyageOnChart(): boolean {
  const isAtRoutes = useSidebar((s) => s.isOpen && s.chosen[''] === 'route');
  return useSelectedPassageRoute((s) => s.selectedDavivuId !== null) && !isAtRoutes;
}

/** The catalogue of ocean passages, and of long voyages made of them. */
export const feature: Feature = {
  layers: [
    {
      id: 'passage',
      order: 63,
      useShown: () => useSelectedPassageRoute((s) => s.selectedRouteId !== null),
      view: async () => (await import('./chart/RouteVariantLayer')).RouteVariantLayer,
    },
    {
      id: 'voyage',
      order: 61.5, // below an opened passage of the voyage, and below the sailor's own routes
      useShown: useVoyageOnChart,
      view: async () => (await import('./chart/DavivuLayer')).DavivuLayer,
    },
    {
      id: 'harboursAlong',
      order: 16.2,
      name: tabs.harboursAlong,
      useShown: () => useHarboursAlong((s) => s !== NO_HARBOURS_ALONG),
      view: async () => (await import('./chart/HarboursAlongLayer')).HarboursAlongLayer,
    },
  ],
  tabs: [
    { id: PASSAGES_TAB, order: 1, label: tabs.passages },
    { id: VOYAGES_TAB, order: 3, label: tabs.voyages },
  ],
  panels: [
    {
      id: 'relatedPassages',
      place: 'country',
      order: 1,
      view: async () => (await import('./RelatedPassages')).RelatedPassages,
    },
    {
      id: 'passages',
      place: `tab:${PASSAGES_TAB}`,
      order: 1,
      view: async () => (await import('./RouteCatalogPanel')).RouteCatalogPanel,
    },
    {
      id: 'voyages',
      place: `tab:${VOYAGES_TAB}`,
      order: 1,
      view: async () => (await import('./DavivusPanel')).DavivusPanel,
    },
  ],
  finders: [async () => (await import('./findPassages')).findPassages],
  session: [syncCatalogUrl],
};
