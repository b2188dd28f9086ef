import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { showTab } from '../../core/session/useSidebar';
import { planner } from '../../planning/routes/texts';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { proposal as texts } from '../agentTexts';
import type { CheckedRoute, CheckedStop } from './checkProposal';

/** What isn't sure of a position stands in the waypoint's name, so that the plotter shows it too. */
function nameOf({ name, position }: CheckedStop): string {
  const t = textsIn(contentLanguage());
  if (position === 'known') return name;
  if (position === 'approximate') return t(planner.approximate, { name });
  return t(texts.uncheckedName, { name });
}

/** Makes a checked proposal a route of the sailor's own, with its turns round land. */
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
