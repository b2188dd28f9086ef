import type { SearchEntry } from '../../core/feature';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { chooseTab } from '../../core/session/useSidebar';
import { searchTexts as texts } from './routeTexts';
import { routeName, type UserRoute } from './userRoute';
import { useUserRoutes } from './useUserRoutes';

/** The search entries of a route: one for itself and one for each named waypoint. */
function searchEntriesOf(route: UserRoute): SearchEntry[] {
  const { id, visible, waypoints } = route;
  const name = routeName(route);
  const [start] = waypoints;
  if (!start) return [];
  const t = textsIn(contentLanguage());
  const routeEntry: SearchEntry = {
    kind: 'route',
    name,
    lat: start.lat,
    lng: start.lng,
    about: () => t(texts.route, { count: waypoints.length }),
    choose() {
      const { setActiveRouteId, toggleVisibility } = useUserRoutes.getState();
      if (!visible) toggleVisibility(id);
      setActiveRouteId(id);
      chooseTab('route');
      showWay(waypoints);
    },
  };
  // By name and position, so that the harbour of a round trip is listed once.
  const namedWaypoints = new Map(
    waypoints.flatMap((waypoint) =>
      waypoint.name ? [[`${waypoint.name} ${waypoint.lat} ${waypoint.lng}`, waypoint] as const] : [],
    ),
  );
  const waypointEntries = [...namedWaypoints.values()].map(({ name: waypointName = '', lat, lng }) => ({
    kind: 'waypoint' as const,
    name: waypointName,
    lat,
    lng,
    about: () => (name ? t(texts.waypointOf, { name }) : t(texts.waypoint)),
  }));
  return [routeEntry, ...waypointEntries];
}

/** The sailor's routes and waypoints for the search. */
export const findRoutes = () => useUserRoutes.getState().routes.flatMap(searchEntriesOf);
