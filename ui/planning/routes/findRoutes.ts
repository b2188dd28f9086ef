import type { SearchEntry } from '../../core/feature';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { chooseTab } from '../../core/session/useSidebar';
import { found as texts } from './routeTexts';
import type { UserRoute } from './userRoute';
import { useUserRoutes } from './useUserRoutes';

function findsOf({ id, name, visible, waypoints }: UserRoute): SearchEntry[] {
  const [start] = waypoints;
  if (!start) return [];
  const t = textsIn(contentLanguage());
  const route: SearchEntry = {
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
  // A round trip comes back to where it began.
  const named = new Map(
    waypoints.flatMap((waypoint) =>
      waypoint.name ? [[`${waypoint.name} ${waypoint.lat} ${waypoint.lng}`, waypoint] as const] : [],
    ),
  );
  const along = [...named.values()].map(({ name: waypoint = '', lat, lng }) => ({
    name: waypoint,
    lat,
    lng,
    about: () => (name ? t(texts.waypointOf, { name }) : t(texts.waypoint)),
  }));
  return [route, ...along];
}

/** The sailor's own routes and their waypoints. */
export const findRoutes = () => useUserRoutes.getState().routes.flatMap(findsOf);
