import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { showTab } from '../../core/session/useSidebar';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { proposal as texts } from '../agentTexts';
import type { CheckedRoute } from './checkProposal';

/** Saves a checked proposal as one of the sailor's routes and shows it. */
export function importProposal({ name, stops }: CheckedRoute) {
  const t = textsIn(contentLanguage());
  const now = Date.now();
  const places = stops.flatMap((stop): Omit<UserWaypoint, 'id'>[] => [
    ...stop.turns.map(({ lat, lng }) => ({ lat, lng })),
    {
      lat: stop.lat,
      lng: stop.lng,
      name: stop.name,
      ...(stop.position !== 'known' && { doubt: stop.position }),
    },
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
