import type { TextLookup } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import type { RoutingObjective } from '../scores';
import { isochrone as texts } from '../texts';
import { passageWaypoints } from './passageWaypoints';

type FoundPassage = Pick<
  IsochroneResult,
  'optimizedRoute' | 'isPartialRoute' | 'isBarred' | 'weatherTruncated' | 'stops'
>;

/** Makes a found passage the active route, with its departure. Returns the new route's id and waypoints. */
export function takeOverPassage(
  passage: FoundPassage,
  objective: RoutingObjective,
  t: TextLookup,
): { id: string; waypoints: UserWaypoint[] } {
  const { isBarred, weatherTruncated, optimizedRoute } = passage;
  const end = t(isBarred ? texts.wpBarred : weatherTruncated ? texts.wpWeatherEnds : texts.wpRouteEnds);
  const names = { departure: t(texts.wpDeparture), arrival: t(texts.wpArrival), end };
  const waypoints = passageWaypoints(passage, names, Date.now(), t);
  const { importRoute, ...routes } = useUserRoutes.getState();
  const { speedKn } = planOf(activeRoute(routes));
  const departureMs = optimizedRoute.points[0]?.time ?? null;
  const name = `${t(texts.title)} — ${t(texts[objective]).toLowerCase()}`;
  const id = importRoute(name, waypoints, { departureMs, speedKn });
  showWay(waypoints);
  return { id, waypoints };
}

/**
 * Plans one of the compared departures: makes its passage the active route. Stored departures no longer have their passage;
 * then the active route gets the date.
 */
export function leaveThen(
  { route, departureTime, coveredShare }: IsochroneDepartureWindow,
  { stops, objective = 'balanced' }: Pick<IsochroneResult, 'stops'> & { objective?: RoutingObjective },
  t: TextLookup,
) {
  const isPartialRoute = coveredShare !== undefined;
  const passage = { stops, isPartialRoute, weatherTruncated: isPartialRoute };
  if (route && route.points.length > 1) takeOverPassage({ ...passage, optimizedRoute: route }, objective, t);
  else useUserRoutes.getState().planPassage({ departureMs: departureTime.getTime() });
}
