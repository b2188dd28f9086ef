import type { Feature } from '../core/feature';
import { useSidebar } from '../core/session/useSidebar';
import { followAddress } from './address';
import { PASSAGES_TAB, useSelectedPassageRoute, VOYAGES_TAB } from './selection';
import { tabs } from './texts';
import { NONE_ALONG, useAlongWay } from './useAlongWay';

/** While the sailor works on routes of his own, they have the chart to themselves. */
function useVoyageOnChart(): boolean {
  const isAtRoutes = useSidebar((s) => s.isOpen && s.chosen[''] === 'route');
  return useSelectedPassageRoute((s) => s.selectedDavivuId !== null) && !isAtRoutes;
}

/** The passages that yachts make, and long voyages made of them. */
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
      order: 61.5, // the passage that is opened from it, and the sailor's own routes, cover it
      useShown: useVoyageOnChart,
      view: async () => (await import('./chart/DavivuLayer')).DavivuLayer,
    },
    {
      id: 'harboursAlong',
      order: 16.2,
      name: tabs.harboursAlong,
      useShown: () => useAlongWay((s) => s !== NONE_ALONG),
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
  session: [followAddress],
};
