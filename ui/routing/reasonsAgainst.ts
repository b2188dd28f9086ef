import type { CycloneRisk } from '../weather/cyclones/cycloneAdvisories';
import { dependsOnUnknownStreams, type IsochroneDepartureWindow, type RoutedRoute } from './isochroneResult';
import { isOfKind, type RouteDanger, reasonsIn, type WindowReason } from './reasons';
import { waitsOf } from './waits';

type WayOfDeparture = Pick<IsochroneDepartureWindow, 'cyclone' | 'route'>;

/** What the figures of a route tell against it. */
const figuresAgainst = (route: RoutedRoute) => ({
  waits: waitsOf(route).length > 0,
  openGale: Boolean(route.isNearOpenGale),
  roughAfter: Boolean(route.roughAfterHours),
  seaUnknown: Boolean(route.seaUnknownHours),
  gustUnknown: Boolean(route.gustUnknownHours),
  pressureUnknown: Boolean(route.isPressureUnknown),
  streamUnknown: dependsOnUnknownStreams(route),
  streamsMissing: Boolean(route.lacksStreams),
});

export type ReasonOnWay = RouteDanger | CycloneRisk['reason'] | keyof ReturnType<typeof figuresAgainst>;

/** What speaks against a way, whoever judges it. */
export const foundOnWay = ({
  cyclone,
  route,
}: WayOfDeparture): { readonly [reason in ReasonOnWay]?: unknown } => ({
  ...(cyclone && { [cyclone.reason]: true }),
  ...route?.dangers,
  ...(route && figuresAgainst(route)),
});

/** All reasons against a departure, the main one first. */
export const reasonsAgainst = ({
  coveredShare,
  reason,
  reasons = [],
  ...way
}: WayOfDeparture & Pick<IsochroneDepartureWindow, 'coveredShare' | 'reason' | 'reasons'>): WindowReason[] =>
  reasonsIn(foundOnWay(way), {
    weatherEnds: coveredShare !== undefined,
    ...(reason && { [reason]: true }),
    ...Object.fromEntries(reasons.map((found) => [found, true])),
  });

/** The dangers that neither wind nor waves of a departure show, the worst first. */
export const dangersOf = (way: WayOfDeparture): WindowReason[] =>
  reasonsIn(foundOnWay(way)).filter(isOfKind('danger', 'cyclone'));
