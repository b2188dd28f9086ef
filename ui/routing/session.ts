import { onChangeOf } from '../core/kit/reportFaults';
import { lazyCalls } from '../core/lazyCalls';
import { setOverlay } from '../core/session/overlays';
import { useFlyTo } from '../core/session/useFlyTo';
import { showTime } from '../core/session/useShown';
import type { UserRoute } from '../planning/routes/userRoute';
import { activeRoute, hasArrivedOn, planOf, useUserRoutes } from '../planning/routes/useUserRoutes';
import { timeNearPlace } from './chart/timeNearPlace';
import type { IsochroneResult } from './isochroneResult';
import { useDeparturePlanner } from './planner/useDeparturePlanner';
import { useIsochroneRouting } from './useIsochroneRouting';

const { removeResultsWithoutRoute } = lazyCalls(() => import('./storedResults'));

/** Loads the last result and departure plan of a route, and shows them on the chart. */
async function showRoutingOf(routeId: string | null) {
  await Promise.all([
    useDeparturePlanner.getState().showRoute(routeId),
    useIsochroneRouting.getState().showRoute(routeId),
  ]);
  if (useIsochroneRouting.getState().result || useDeparturePlanner.getState().plan)
    setOverlay('showIsochrone', true);
}

/**
 * Shows the routing result of the active route, and changes it when another route becomes active. Results of deleted
 * routes are removed at the next start, because a deletion can be undone until then.
 */
export function syncRoutingWithActiveRoute() {
  void removeResultsWithoutRoute(useUserRoutes.getState().routes.map(({ id }) => id)).catch(() => undefined);
  void showRoutingOf(useUserRoutes.getState().activeRouteId);
  return onChangeOf(useUserRoutes, (now, before) => {
    if (now.activeRouteId !== before.activeRouteId) void showRoutingOf(now.activeRouteId);
  });
}

/**
 * Cancels the language model's texts about a routing result when the result is replaced. Returns the unsubscribe
 * function.
 */
export function cancelOutdatedTexts() {
  return onChangeOf(useIsochroneRouting, (now, before) => {
    const previousRun = before.result?.computedAt;
    if (previousRun === undefined || now.result?.computedAt === previousRun) return;
    void import('../core/net/aiWriting').then(({ stopAiTexts }) => stopAiTexts(`routing ${previousRun}`));
  });
}

const isMooredOn = (route: UserRoute | null) => hasArrivedOn(route) || route?.progress?.berth !== undefined;

/**
 * When another departure is planned, the chart draws its way, or none if none was computed. Nor does it draw one for a
 * route that was turned round, or that is over. Returns the unsubscribe function.
 */
export function drawPlannedDepartures() {
  return onChangeOf(useUserRoutes, (now, before) => {
    const [route, earlier] = [activeRoute(now), activeRoute(before)];
    if (now.activeRouteId !== before.activeRouteId || !route) return;
    const isReplanned = planOf(route).departureMs !== planOf(earlier).departureMs;
    if (isReplanned) useDeparturePlanner.setState({ selectedEntryIndex: null });
    const isReversed = route.waypoints[0]?.id !== earlier?.waypoints[0]?.id;
    const hasMoored = isMooredOn(route) !== isMooredOn(earlier);
    if (isReplanned || isReversed || hasMoored) useIsochroneRouting.getState().redraw();
  });
}

/**
 * When a passage has been routed or a stored one is shown, sets the chart's time to its departure, or to now if that is
 * in the past. Returns the unsubscribe function.
 */
export function showTimeOfDepartures() {
  const departureOf = ({ lastResult }: { lastResult: IsochroneResult | null }) =>
    lastResult?.optimizedRoute.points[0]?.time;
  return onChangeOf(useIsochroneRouting, (now, before) => {
    const departure = departureOf(now);
    // Selecting another route variant doesn't change the departure, nor the chart's time.
    if (departure === undefined || departure === departureOf(before)) return;
    showTime(Math.max(departure, Date.now()));
  });
}

/** When the sailor chooses a place on the routed passage, sets the chart's time to when the boat is there. */
export function showTimeOfChosenPlaces() {
  return onChangeOf(useFlyTo, ({ chosen }, before) => {
    if (!chosen || chosen === before.chosen) return;
    const points = useIsochroneRouting.getState().lastResult?.optimizedRoute.points ?? [];
    const time = timeNearPlace(points, chosen);
    if (time !== null) showTime(time);
  });
}
