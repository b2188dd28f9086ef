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
} from './selection';

/** The chosen way of a passage; the usual one when there is none of that name. */
export const variantOf = ({ variants }: CruisingRoute, id: string | null): RouteVariant | null =>
  variants.find((variant) => variant.id === id) ?? variants[0] ?? null;

/** A voyage stays on the chart while one of its own passages is looked at. */
function keepVoyageWith(routeId: string) {
  const plan = findDavivuById(useSelectedPassageRoute.getState().selectedDavivuId);
  if (plan && !routeRefs(plan).includes(routeId)) clearDavivu();
}

/** Opens a passage in the sidebar and shows all of it on the chart. */
export function selectCatalogRoute(id: string, variantId: string | null = null) {
  const route = findRouteById(id);
  if (!route) return;
  selectRoute(id, variantId);
  keepVoyageWith(id);
  showTab(PASSAGES_TAB);
  showWay(variantOf(route, variantId)?.waypoints ?? []);
}

export function selectVariant({ id, waypoints }: RouteVariant) {
  useSelectedPassageRoute.setState({ selectedVariantId: id });
  showWay(waypoints);
}

/** The same for a voyage. */
export function selectDavivu(id: string) {
  const plan = findDavivuById(id);
  if (!plan) return;
  useSelectedPassageRoute.setState({ selectedDavivuId: id });
  const { selectedRouteId } = useSelectedPassageRoute.getState();
  if (selectedRouteId && !routeRefs(plan).includes(selectedRouteId)) clearRoute();
  showTab(VOYAGES_TAB);
  showWay(routesOf(plan).flatMap(({ variants }) => variants[0]?.waypoints ?? []));
}
