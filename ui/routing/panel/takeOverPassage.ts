import { inBothLanguages, type TextLookup } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { offerUndo } from '../../core/kit/undo';
import { showWay } from '../../core/session/useFlyTo';
import { showTime } from '../../core/session/useShown';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { activePassage, activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import { useWayAhead, wayAheadOn } from '../passage/useWayAhead';
import type { RoutingObjective } from '../scores';
import { isochrone as texts } from '../texts';
import { passageWaypoints } from './passageWaypoints';

type FoundPassage = Pick<
  IsochroneResult,
  'optimizedRoute' | 'isPartialRoute' | 'isBarred' | 'weatherTruncated' | 'stops'
> &
  Partial<Pick<IsochroneResult, 'waypointIndices'>>;

/** Makes a found passage the active route, with its departure. Returns the new route's id and waypoints. */
export function takeOverPassage(
  passage: FoundPassage,
  objective: RoutingObjective,
  t: TextLookup,
): { id: string; waypoints: UserWaypoint[] } {
  const { isBarred, weatherTruncated, optimizedRoute } = passage;
  const end = t(isBarred ? texts.wpBarred : weatherTruncated ? texts.wpWeatherEnds : texts.wpRouteEnds);
  const { importRoute, ...routes } = useUserRoutes.getState();
  const plannedRoute = activeRoute(routes);
  const { speedKn } = planOf(plannedRoute);
  const names = {
    route: plannedRoute?.waypoints ?? [],
    departure: t(texts.wpDeparture),
    arrival: t(texts.wpArrival),
    end,
  };
  const waypoints = passageWaypoints(passage, names, Date.now(), t);
  const departureMs = optimizedRoute.points[0]?.time ?? null;
  const name = `${t(texts.title)} — ${t(texts[objective]).toLowerCase()}`;
  const id = importRoute(name, waypoints, { departureMs, speedKn });
  showWay(waypoints);
  return { id, waypoints };
}

/**
 * Plans one of the compared departures: makes its passage the active route. A route with stops stays as the sailor has made it, and
 * only gets the date. So does the route of stored departures, which no longer have their passage. The chart then shows the hour of the
 * departure, or the present one while the boat is under way.
 */
export function leaveThen(
  { route, departureTime, coveredShare }: IsochroneDepartureWindow,
  { stops, objective = 'balanced' }: Pick<IsochroneResult, 'stops'> & { objective?: RoutingObjective },
  t: TextLookup,
) {
  const isPartialRoute = coveredShare !== undefined;
  const waypoints = activePassage(useUserRoutes.getState())?.waypoints;
  const isUnderWay = wayAheadOn(waypoints)(useWayAhead.getState()) !== null;
  showTime(isUnderWay ? Date.now() : departureTime.getTime());
  if (route && route.points.length > 1 && (stops?.length ?? 2) === 2) {
    const passage = { stops, isPartialRoute, weatherTruncated: isPartialRoute };
    takeOverPassage({ ...passage, optimizedRoute: route }, objective, t);
    return;
  }
  const { planPassage, activeRouteId, ...routes } = useUserRoutes.getState();
  const { departureMs } = planOf(activeRoute({ ...routes, activeRouteId }));
  planPassage({ departureMs: departureTime.getTime() });
  const time = inBothLanguages((language) => dayAndClockText(departureTime.getTime(), language));
  offerUndo({ text: texts.departureSet, values: { time } }, () => {
    if (useUserRoutes.getState().activeRouteId !== activeRouteId) return false;
    planPassage({ departureMs });
  });
}
