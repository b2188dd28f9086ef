import * as v from 'valibot';
import { storedList, storedText, workspaceKey } from '../../core/store/storedValue';
import { newRoute, UserRoute, UserWaypoint } from './userRoute';

export const SAVED_ROUTES_STORAGE_KEY = 'brivanta-saved-routes';
export const ACTIVE_ROUTE_STORAGE_KEY = 'brivanta-active-route';

export const savedRoutes = storedList(SAVED_ROUTES_STORAGE_KEY, UserRoute);

/** Id of the active route; empty without one. */
export const savedActiveRoute = storedText(workspaceKey(ACTIVE_ROUTE_STORAGE_KEY), v.string(), '');

/** The first versions stored the waypoints of a single route here. Read only as long as no list of routes is stored. */
const singleRoute = storedList('brivanta-waypoints', UserWaypoint);

/** Reads the stored routes, or migrates the single route of the first versions. */
export function loadSavedRoutes(now = Date.now()): UserRoute[] {
  const hasList = storedText(SAVED_ROUTES_STORAGE_KEY, v.string(), '').read() !== '';
  if (hasList) return savedRoutes.read();
  const waypoints = singleRoute.read();
  const routes = waypoints.length === 0 ? [] : [newRoute([], now, 'Route 1', waypoints)];
  savedRoutes.write(routes);
  return routes;
}
