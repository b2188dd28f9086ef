import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { onRouteCheck } from '../../ahead/danger/useRouteWatch';
import { askForDangersIn } from '../../geo/ways/osmDangersOnWays';
import { askForSquares, nearestFirst, squaresOfRoute } from '../../harbours/nearWay/squaresOfWay';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';

/** A little longer than the responses are fresh for, because fresh ones aren't requested again. */
const REPEAT_MS = 25 * HOUR_MS;
const RETRY_MS = HOUR_MS / 4;

/**
 * While the route watch runs, requests the harbours along the active route once a day, those near the boat first, and the dangers on the
 * ways there. So the search for shelter knows them when the network is gone. Returns the clean-up.
 */
export function fetchHarboursDaily(): () => void {
  let request = new AbortController();
  let route: readonly LatLng[] | undefined;
  let isRunning = false;
  let endedAtMs = 0;
  let hasFailed = false;

  async function fetchAlong(waypoints: readonly LatLng[], boat: LatLng) {
    request.abort();
    request = new AbortController();
    const { signal } = request;
    route = waypoints;
    isRunning = true;
    try {
      const squares = nearestFirst(await squaresOfRoute(waypoints, signal), boat);
      const failure = await askForSquares(squares, signal, () => {});
      hasFailed = (failure ?? (await askForDangersIn(squares, signal))) !== null;
    } catch (error) {
      if (signal.aborted) return; // a newer request runs, or none is wanted
      hasFailed = true;
      reportError(error);
    }
    isRunning = false;
    endedAtMs = Date.now();
  }

  const unsubscribe = onRouteCheck((findings) => {
    const waypoints = activePassage(useUserRoutes.getState())?.waypoints;
    if (!findings || !waypoints) return;
    const isDue = !isRunning && Math.abs(Date.now() - endedAtMs) >= (hasFailed ? RETRY_MS : REPEAT_MS);
    if (waypoints !== route || isDue) void fetchAlong(waypoints, findings.place);
  });
  return () => {
    unsubscribe();
    request.abort();
  };
}
