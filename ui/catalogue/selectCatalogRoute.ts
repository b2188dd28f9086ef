import { showWay } from '../core/session/useFlyTo';
import { showTab } from '../core/session/useSidebar';
import {
  type CruisingRoute,
  findDavivuById,
  findRouteById,
  type RouteVariant,
  routeRefs,
  routesOf,
} from './passages';
import {
  clearDavivu,
  clearRoute,
  PASSAGES_TAB,
  selectRoute,
  useSelectedPassageRoute,
  VOYAGES_TAB,
} from './useSelectedPassageRoute';

/** Returns a variant of a passage by its id; the usual one if there is no such variant. */
export const variantOf = ({ variants }: CruisingRoute, id: string | null): RouteVariant | null =>
  variants.find((variant) => variant.id === id) ?? variants[0] ?? null;

/** Closes the open voyage (which the code calls a "davivu"), unless the passage is part of it. */
function closeOtherVoyage(routeId: string) {
  const plan = findDavivuById(useSelectedPassageRoute.getState().selectedDavivuId);
  if (plan && !routeRefs(plan).includes(routeId)) clearDavivu();
}

/** Opens a passage in the sidebar and shows all of it on the chart. */
export function selectCatalogRoute(id: string, variantId: string | null = null) {
  const route = findRouteById(id);
  if (!route) return;
  selectRoute(id, variantId);
  closeOtherVoyage(id);
  showTab(PASSAGES_TAB);
  showWay(variantOf(route, variantId)?.waypoints ?? []);
}

/** Chooses a variant of the open passage and shows all of it on the chart. */
export function selectVariant({ id, waypoints }: RouteVariant) {
  useSelectedPassageRoute.setState({ selectedVariantId: id });
  showWay(waypoints);
}

/** Opens a voyage in the sidebar and shows all of it on the chart. */
export function selectDavivu(id: string) {
  const plan = findDavivuById(id);
  if (!plan) return;
  useSelectedPassageRoute.setState({ selectedDavivuId: id });
  const { selectedRouteId } = useSelectedPassageRoute.getState();
  if (selectedRouteId && !routeRefs(plan).includes(selectedRouteId)) clearRoute();
  showTab(VOYAGES_TAB);
  showWay(routesOf(plan).flatMap(({ variants }) => variants[0]?.waypoints ?? []));
}
