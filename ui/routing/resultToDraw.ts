import { haversineNm, type LatLng } from '../../common/sphere';
import { departureOf } from '../planning/passage/usePassagePlan';
import type { UserRoute } from '../planning/routes/userRoute';
import { planOf } from '../planning/routes/useUserRoutes';
import type { IsochroneResult } from './isochroneResult';

/** Whether a route has been turned round since the run. */
function isReversed(waypoints: readonly LatLng[], stops: readonly LatLng[]): boolean {
  const places = stops.map((stop, i) => {
    const isThere = ({ lat, lng }: LatLng) => haversineNm(lat, lng, stop.lat, stop.lng) < 0.1;
    return i === 0 ? waypoints.findIndex(isThere) : waypoints.findLastIndex(isThere); // a round trip ends where it begins
  });
  const passed = places.filter((place) => place >= 0);
  return passed.some((place, i) => place < (passed[i - 1] ?? 0));
}

/**
 * The result as the chart draws it: with the way of the departure that is planned now. Null if none was computed for that one, or if
 * the route has been turned round.
 */
export function resultToDraw(result: IsochroneResult, route: UserRoute | null): IsochroneResult | null {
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
