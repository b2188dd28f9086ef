import type { LatLng } from '../../../common/sphere';
import { inBothLanguages, type TextLookup } from '../../core/i18n/texts';
import { offerUndo } from '../../core/kit/undo';
import { showWay } from '../../core/session/useFlyTo';
import { showTime } from '../../core/session/useShown';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { hasComputedWay } from '../../planning/routes/computedPassage';
import { newRoute, routeName, type UserRoute } from '../../planning/routes/userRoute';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import {
  dependsOnUnknownStreams,
  type IsochroneDepartureWindow,
  type IsochroneResult,
} from '../isochroneResult';
import { harbourAt } from '../passage/pointsOfPassage';
import type { DeparturePlan } from '../planner/departurePlan';
import { useDeparturePlanner } from '../planner/useDeparturePlanner';
import { stopsOn } from '../stops';
import { isochrone as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { passageWaypoints } from './passageWaypoints';

type FoundPassage = Pick<
  IsochroneResult,
  'optimizedRoute' | 'isPartialRoute' | 'isBarred' | 'weatherTruncated' | 'stops'
> &
  Partial<Pick<IsochroneResult, 'waypointIndices'>>;

const isAt = (waypoint: LatLng | undefined, place: LatLng | undefined) =>
  waypoint !== undefined && waypoint.lat === place?.lat && waypoint.lng === place.lng;

/** Number of waypoints that stay behind a boat when she leaves from where she lies on her way; 0 at the start. */
function countBehind({ waypoints, progress }: UserRoute, [start]: readonly LatLng[] = []): number {
  const next = waypoints.findIndex(({ id }) => id === progress?.nextId);
  return Math.max(0, isAt(waypoints[next - 1], start) ? next - 1 : next);
}

/** What the active route gets from a found passage. The first waypoints are `behind` the boat. */
function routeOfPassage(passage: FoundPassage, departureMs: number, t: TextLookup, behind = 0) {
  const { isBarred, weatherTruncated, optimizedRoute } = passage;
  const end = t(isBarred ? texts.wpBarred : weatherTruncated ? texts.wpWeatherEnds : texts.wpRouteEnds);
  const plannedRoute = activeRoute(useUserRoutes.getState());
  const { speedKn } = planOf(plannedRoute);
  const route = plannedRoute?.waypoints ?? [];
  const [start] = optimizedRoute.points;
  const names = {
    route: route.slice(behind),
    departure: (behind > 0 && start && harbourAt(start)) || t(texts.wpDeparture),
    arrival: t(texts.wpArrival),
    end,
  };
  const found = passageWaypoints(passage, names, Date.now());
  const waypoints = [...route.slice(0, behind), ...found.waypoints];
  const way = waypoints.map(({ lat, lng }) => ({ lat, lng }));
  const goesRoundStream = dependsOnUnknownStreams(optimizedRoute);
  return {
    waypoints,
    plan: { departureMs, speedKn },
    computedPassage: { departureMs, way, isImported: false, goesRoundStream, waits: found.waits },
  };
}

/** Makes the passage of a routing run a new route, which also gets the result. */
export async function importPassage(result: IsochroneResult, t: TextLookup) {
  await ensureLandLoaded(); // after a restart nothing else may have needed it yet
  const departureMs = result.optimizedRoute.points[0]?.time ?? result.config.departureTime.getTime();
  const { waypoints, plan, computedPassage } = routeOfPassage(result, departureMs, t);
  const name = `${t(texts.title)} — ${t(texts[result.config.objective]).toLowerCase()}`;
  const id = useUserRoutes
    .getState()
    .importRoute(name, waypoints, { plan, computedPassage: { ...computedPassage, isImported: true } });
  showWay(waypoints);
  useIsochroneRouting.getState().transferResult(id, { ...result, stops: stopsOn(waypoints) });
}

/**
 * Plans one of the compared departures: its passage becomes a route of its own, which is active and keeps the comparison. A route that
 * was made so before is changed instead, since it has nothing of the sailor's. His own route stays as it is, unless the boat lies on her
 * way: then it keeps the harbours behind her, and only the rest is changed.
 */
export async function leaveThen(
  { route, departureTime, coveredShare, waypointIndices }: IsochroneDepartureWindow,
  { stops }: Pick<IsochroneResult, 'stops'>,
  t: TextLookup,
) {
  if (!route) return;
  const departureMs = departureTime.getTime();
  await ensureLandLoaded();
  const isPartialRoute = coveredShare !== undefined;
  const passage = { optimizedRoute: route, waypointIndices, stops, isPartialRoute };
  const { routes, activeRouteId } = useUserRoutes.getState();
  const before = activeRoute({ routes, activeRouteId });
  if (!before) return;
  const { progress } = before;
  const behind = countBehind(before, stops);
  const made = routeOfPassage({ ...passage, weatherTruncated: isPartialRoute }, departureMs, t, behind);
  const [start, next, ...others] = made.waypoints.slice(behind);
  if (!start || !next) return;
  const isChanged = progress !== undefined || (hasComputedWay(before) && !before.computedPassage?.isImported);
  const planned: UserRoute = {
    ...(isChanged ? before : newRoute(routes, Date.now())),
    ...made,
    // The legs behind her stay as they were sailed.
    ...(behind > 0 && { plan: { ...planOf(before), ...made.plan } }),
    name: before.name,
    color: before.color, // the next free one can be red, as bad weather is
    progress: progress && { ...progress, nextId: next.id },
  };
  const withRoute = (list: readonly UserRoute[], route: UserRoute) =>
    list.map((other) => (other.id === route.id ? route : other));
  const comparison = {
    result: useIsochroneRouting.getState().result,
    plan: useDeparturePlanner.getState().plan,
  };
  useUserRoutes.setState({
    routes: isChanged ? withRoute(routes, planned) : [...routes, planned],
    activeRouteId: planned.id,
  });
  const waypoints = [start, next, ...others];
  const newStops = [
    start,
    ...stopsOn(made.waypoints).filter((stop) => stop !== start && waypoints.includes(stop)),
  ];
  showComparison(planned.id, {
    result: comparison.result && { ...comparison.result, stops: newStops },
    plan: comparison.plan && { ...comparison.plan, stops: newStops },
  });
  showTime(departureMs);
  showWay(waypoints);
  const name = inBothLanguages((language) => routeName(planned, language));
  offerUndo({ text: texts.passagePlanned, values: { name } }, () => {
    const now = useUserRoutes.getState();
    if (!now.routes.some((route) => route.id === planned.id && hasComputedWay(route))) return false;
    const isActive = now.activeRouteId === planned.id;
    useUserRoutes.setState({
      routes: isChanged ? withRoute(now.routes, before) : now.routes.filter(({ id }) => id !== planned.id),
      ...(isActive && { activeRouteId }),
    });
    if (isActive || isChanged) showComparison(before.id, comparison);
  });
}

/** Gives a route the departures that were compared on another one: with their passages, which are only stored in part. */
function showComparison(
  routeId: string,
  { result, plan }: { result: IsochroneResult | null; plan: DeparturePlan | null },
) {
  if (result) useIsochroneRouting.getState().transferResult(routeId, result);
  if (plan) useDeparturePlanner.getState().transferPlan(routeId, plan);
}
