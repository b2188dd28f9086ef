import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { setOverlay } from '../../core/session/overlays';
import { showWay } from '../../core/session/useFlyTo';
import { wayToHarbour } from '../../harbours/nearWay/wayToHarbour';
import { currentPoiId } from '../../harbours/pilot/seaSeekPois';
import { legsOf } from '../../planning/passage/closedLegs';
import { useClosedStretches } from '../../planning/passage/useClosedLegs';
import type { UserRoute, UserWaypoint } from '../../planning/routes/userRoute';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import type { ShelterCandidate } from './shelters';
import { shelterTexts as texts } from './shelterTexts';
import { useShelterSearch } from './useShelterSearch';

/**
 * Name and waypoints of a route to a shelter, which begins where the boat is, or where she probably is. The last waypoint has the
 * shelter's id, by which `isShelterRoute` finds it.
 */
export function createShelterRoute(
  { id, name, kind, way, isApproximate }: ShelterCandidate,
  nowMs: number,
  isFix: boolean,
): { name: string; waypoints: UserWaypoint[] } {
  const t = textsIn(contentLanguage());
  const waypoints = way.map(({ lat, lng }, i): UserWaypoint => {
    if (i === 0)
      return { id: `shelter-start-${nowMs}`, lat, lng, name: t(isFix ? texts.start : texts.estimatedStart) };
    if (i < way.length - 1) return { id: `shelter-${i}-${nowMs}`, lat, lng };
    const doubt = isApproximate ? ({ doubt: 'approximate' } as const) : {};
    return { id: `shelter-dest-${nowMs}`, lat, lng, name, seaSeekPoiId: id, ...doubt };
  });
  return { name: t(texts[kind], { name }), waypoints };
}

/** Whether a route was made by `createShelterRoute` for this shelter. */
export const isShelterRoute = (route: UserRoute | null, { id }: Pick<ShelterCandidate, 'id'>): boolean => {
  const last = route?.waypoints.at(-1);
  return last?.id.startsWith('shelter-dest-') === true && currentPoiId(last.seaSeekPoiId ?? '') === id;
};

/** The route that `goToShelter` made last. */
let lastRoute: {
  candidate: ShelterCandidate;
  isFix: boolean;
  /** The store's list, which is replaced when the sailor changes a waypoint. */
  waypoints: readonly UserWaypoint[];
} | null = null;

/** Creates the route to a shelter and makes it the active one. The former route stays in the list. */
export function goToShelter(candidate: ShelterCandidate) {
  const routes = useUserRoutes.getState();
  const nowMs = Date.now();
  const { knownBy } = useShelterSearch.getState();
  const isFix = knownBy === 'fix';
  const { name, waypoints } = createShelterRoute(candidate, nowMs, isFix);
  const { speedKn } = planOf(activeRoute(routes));
  // Without any position, the time of departure tells where the boat should be later on this route.
  routes.importRoute(name, waypoints, { plan: { departureMs: knownBy === 'plan' ? nowMs : null, speedKn } });
  lastRoute = { candidate, isFix, waypoints: activeRoute(useUserRoutes.getState())?.waypoints ?? [] };
  setOverlay('showShelterRoute', true);
  showWay(candidate.way);
}

/**
 * Leads the active route again if `goToShelter` made it and the map has a danger on it that wasn't known then. A route that the sailor has
 * changed stays as it is.
 */
export async function leadShelterRouteAgain(): Promise<void> {
  const route = activeRoute(useUserRoutes.getState());
  const made = lastRoute;
  const [start] = made?.candidate.way ?? [];
  if (!route || !made || !start || route.waypoints !== made.waypoints) return;
  const { closedOn } = useClosedStretches.getState();
  const meetsDanger = legsOf(route.waypoints).some((leg) => closedOn(...leg)?.some(({ danger }) => danger));
  if (!meetsDanger) return;
  const found = await wayToHarbour(made.candidate, start);
  const isUnchanged = activeRoute(useUserRoutes.getState())?.waypoints === made.waypoints;
  if (!found || !isUnchanged || JSON.stringify(found.way) === JSON.stringify(made.candidate.way)) return;
  const candidate = { ...made.candidate, ...found };
  const { waypoints } = createShelterRoute(candidate, Date.now(), made.isFix);
  lastRoute = { ...made, candidate, waypoints };
  useUserRoutes.getState().replaceWaypoints(route.id, waypoints);
}
