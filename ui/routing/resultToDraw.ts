import { departureOf } from '../planning/passage/usePassagePlan';
import { isReversed } from '../planning/routes/alongRoute';
import type { UserRoute } from '../planning/routes/userRoute';
import { hasArrivedOn, nextDepartureOf, planOf } from '../planning/routes/useUserRoutes';
import type { IsochroneResult } from './isochroneResult';
import { beginsElsewhere } from './stops';

/**
 * The result as the chart draws it: with the way of the departure that is planned now. Null if none was computed for that one, if the
 * route has been turned round, or if it is over: the boat has arrived, or lies on her way after the time of its end, or has planned to leave
 * from another place.
 */
export function resultToDraw(
  result: IsochroneResult,
  route: UserRoute | null,
  nowMs: number,
): IsochroneResult | null {
  const {
    config,
    computedAt,
    optimizedRoute,
    departureWindows = [],
    isUnderWay,
    stops = [],
    notices = [],
  } = result;
  if (route && isReversed(route.waypoints, stops)) return null;
  const berth = route?.progress?.berth;
  const endMs = optimizedRoute.points.at(-1)?.time ?? 0;
  if (hasArrivedOn(route) || (berth && endMs < nowMs)) return null;
  if (berth && nextDepartureOf(route) !== null && beginsElsewhere(result, berth)) return null;
  // For a departure that had passed, the run took the next possible one.
  const departureMs = departureOf(planOf(route), computedAt);
  const ownMs = config.departureTime.getTime();
  const startsLater = departureMs < ownMs && notices.some(({ text }) => text === 'startsLater');
  if (isUnderWay || startsLater || [ownMs, optimizedRoute.points[0]?.time].includes(departureMs))
    return result;
  const window = departureWindows.find(({ departureTime }) => departureTime.getTime() === departureMs);
  if (!window?.route || window.route.points.length < 2) return null;
  return {
    ...result,
    optimizedRoute: window.route,
    waypointIndices: window.waypointIndices ?? [0, window.route.points.length - 1],
    isPartialRoute: window.coveredShare !== undefined,
    isochrones: [],
    paretoFront: [],
  };
}
