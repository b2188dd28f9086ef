import { shallow } from 'zustand/shallow';
import { pointsAfloat } from '../../../common/land/inlandEnds';
import { isLandReady } from '../../../common/land/landTest';
import { mayBeInshore, reachesTerritorialWaters } from '../../../common/land/territorialWaters';
import { onChangeOf } from '../../core/kit/reportFaults';
import { useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../core/session/useReckoning';
import { findClosedStretches, findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import { type SafeLeg, sailedLegs, useSafeLegs } from '../../planning/passage/useSafeLegs';
import type { RouteProgress, UserRoute, UserWaypoint } from '../../planning/routes/userRoute';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useWayAhead, wayAheadOn } from './useWayAhead';
import { type BoatPlace, placeOfBoat, progressOf, type WayAhead, wayAhead } from './wayAhead';

function progressAt({ progress, waypoints }: UserRoute) {
  if (!progress) return null;
  const next = waypoints.findIndex(({ id }) => id === progress.nextId);
  return { next: next < 0 ? 1 : next, hasArrived: progress.hasArrived }; // of a deleted waypoint nothing is known
}

/**
 * Whether the boat may lie in harbour or at anchor: her course is random, and the coast may be near. Such a position must not begin a
 * passage, so this is true also while she ghosts along.
 */
const mayBeMoored = (place: BoatPlace) => place.course === null && mayBeInshore(place);

/** Farther from any coast a boat sails a long passage, not from one harbour to the next. */
const OCEAN_NM = 100;
const isInMidOcean = (place: BoatPlace) => isLandReady() && !reachesTerritorialWaters(place, OCEAN_NM);

/** How far the boat has sailed the route, by her present position. */
function progressNow(
  route: UserRoute,
  safeLegs: readonly SafeLeg[],
  place: BoatPlace,
): RouteProgress | undefined {
  const { waypoints } = route;
  if (!route.progress && mayBeMoored(place)) return; // a route can pass the harbour in which she lies
  const legs = sailedLegs(waypoints, safeLegs);
  const progress = progressOf(legs, place, progressAt(route), !route.progress && isInMidOcean(place));
  const nextId = progress && waypoints[progress.next]?.id;
  return nextId ? { nextId, hasArrived: progress.hasArrived } : undefined;
}

/**
 * Stores with the active route how far the boat has sailed it. `isNewChoice` is true just after the sailor has chosen this route.
 * Returns whether anything has changed.
 */
function updateProgress(
  route: UserRoute,
  safeLegs: readonly SafeLeg[],
  place: BoatPlace | null,
  isNewChoice: boolean,
): boolean {
  const isLost = place !== null && place.lastFixMs !== undefined;
  const progress = place && !isLost ? progressNow(route, safeLegs, place) : route.progress;
  const { routes, setProgress } = useUserRoutes.getState();
  // Who compares routes at sea stays under way on the one that she sails. In harbour another choice ends that.
  const isAtSea = isLost || (place !== null && place.course !== null);
  const endsAnother = isNewChoice && !isAtSea && routes.some((other) => other !== route && other.progress);
  if (shallow(progress, route.progress) && !endsAnother) return false;
  setProgress(route.id, progress);
  return true;
}

/** Leads the first leg, from the boat to the next point of her route, round land. */
async function ledRoundLand(way: WayAhead): Promise<WayAhead> {
  const [[boat, next, ...others] = [], ...legs] = way.legs;
  if (!boat || !next) return way;
  const [stretches = []] = await findClosedStretches([[boat, next]]);
  const [detour] = stretches.length > 0 ? await findWaysRoundLand(boat, next, { isDrawn: true }) : [];
  if (!detour) return way;
  // The boat herself is afloat, also on a river that the coastline lacks.
  const points = pointsAfloat({ ...detour, inlandNm: [0, detour.inlandNm[1]] });
  return { ...way, legs: [[...points, ...others], ...legs] };
}

/** Keeps `useWayAhead` and the route's progress up to date. Returns the clean-up. */
export function followBoat(): () => void {
  let lastInput: object = {};
  let lastRouteId: string | null = null;
  let search = new AbortController();

  async function publish(waypoints: readonly UserWaypoint[], ahead: WayAhead | null) {
    search.abort();
    search = new AbortController();
    const { signal } = search;
    // The last way stays until the new one is led round land.
    const isShown = wayAheadOn(waypoints)(useWayAhead.getState()) !== null;
    if (!ahead || !isShown) useWayAhead.setState({ waypoints, ahead });
    if (!ahead) return;
    const ledAhead = await ledRoundLand(ahead).catch(() => ahead);
    if (!signal.aborted) useWayAhead.setState({ waypoints, ahead: ledAhead });
  }

  function update() {
    const boat = useBoat.getState();
    const route = activeRoute(useUserRoutes.getState());
    if (boat.isSimulated || !route || route.waypoints.length < 2) return;
    const { safeLegs } = useSafeLegs.getState();
    const place = placeOfBoat(boat, useReckoning.getState().reckoned, Date.now());
    const { waypoints, progress } = route;
    const { speedKn } = planOf(route);
    const input = { waypoints, progress, safeLegs, speedKn, ...place, isLandReady: isLandReady() };
    if (shallow(input, lastInput)) return;
    lastInput = input;
    const isNewChoice = lastRouteId !== null && lastRouteId !== route.id;
    lastRouteId = route.id;
    if (updateProgress(route, safeLegs, place, isNewChoice)) return; // that calls this function again
    const sailed = progressAt(route);
    const legs = sailedLegs(waypoints, safeLegs);
    void publish(waypoints, sailed ? wayAhead(legs, sailed, place, speedKn) : null);
  }

  update();
  const unsubscribes = [useUserRoutes, useSafeLegs, useBoat, useReckoning].map((store) =>
    onChangeOf<unknown>(store, update),
  );
  return () => {
    search.abort();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
