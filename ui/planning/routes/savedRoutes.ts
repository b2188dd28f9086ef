import * as v from 'valibot';
import { storedList, storedText, workspaceKey } from '../../core/store/storedValue';
import { newRoute, UserRoute, UserWaypoint } from './userRoute';

export const SAVED_ROUTES_STORAGE_KEY = 'brivanta-saved-routes';
export const ACTIVE_ROUTE_STORAGE_KEY = 'brivanta-active-route';

export const savedRoutes = storedList(SAVED_ROUTES_STORAGE_KEY, UserRoute);

/** Empty while no route is active. */
export const savedActiveRoute = storedText(workspaceKey(ACTIVE_ROUTE_STORAGE_KEY), v.string(), '');

/** The first versions stored a single route here. It is only read, and only while there is no list of routes. */
const singleRoute = storedList('brivanta-waypoints', UserWaypoint);

export function loadSavedRoutes(now = Date.now()): UserRoute[] {
  const hasList = storedText(SAVED_ROUTES_STORAGE_KEY, v.string(), '').read() !== '';
  if (hasList) return savedRoutes.read();
  const waypoints = singleRoute.read();
  const routes = waypoints.length === 0 ? [] : [newRoute([], now, 'Route 1', waypoints)];
  savedRoutes.write(routes);
  return routes;
}
