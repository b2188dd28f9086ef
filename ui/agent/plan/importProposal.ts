import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { showTab } from '../../core/session/useSidebar';
import { planner } from '../../planning/routes/texts';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { proposal as texts } from '../agentTexts';
import type { CheckedRoute, CheckedStop } from './checkProposal';

/** Returns the waypoint's name. An uncertain position is marked in it, so that a chart plotter shows the warning too. */
function nameOf({ name, position }: CheckedStop): string {
  const t = textsIn(contentLanguage());
  if (position === 'known') return name;
  if (position === 'approximate') return t(planner.approximate, { name });
  return t(texts.uncheckedName, { name });
}

/** Saves a checked proposal as one of the sailor's routes and shows it. */
export function importProposal({ name, stops }: CheckedRoute) {
  const t = textsIn(contentLanguage());
  const now = Date.now();
  const places = stops.flatMap((stop): Omit<UserWaypoint, 'id'>[] => [
    ...stop.turns.map(({ lat, lng }) => ({ lat, lng })),
    { lat: stop.lat, lng: stop.lng, name: nameOf(stop) },
  ]);
  const waypoints = places.map((place, i) => ({
    id: `wp-agent-${now}-${i}`,
    ...place,
    ...(i === 0 && { note: t(texts.notComputed) }),
  }));
  useUserRoutes.getState().importRoute(name || t(texts.unnamed), waypoints);
  showTab('route/route');
  showWay(waypoints);
}
