import { type LatLng, legLengthNm } from '../../../common/sphere';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import type { ClosedLeg } from '../passage/closedLegs';
import type { SafeLeg } from '../passage/useSafeLegs';
import { legsToSail } from './legsToSail';
import type { UserRoute, UserWaypoint } from './userRoute';

/** A route with the data needed to draw it. */
export interface DrawnRoute {
  route: UserRoute;
  isActive: boolean;
  /** The waypoints that lines lead to, see `lineThrough`. */
  line: readonly UserWaypoint[];
  /** Empty unless the route is led round land. */
  safeLegs: readonly SafeLeg[];
  /** The closed legs that aren't led round land. */
  closedLegs: readonly ClosedLeg[];
  /** Draws thin lines, so that a weather-routed passage on the chart stands out. */
  isThin?: boolean;
}

/** The waypoints that a route's line leads to: all, unless they are only a collection of marks. */
export function lineThrough(waypoints: readonly UserWaypoint[]): readonly UserWaypoint[] {
  const count = legsToSail(lengthsOfLegs(waypoints));
  return count < waypoints.length - 1 ? waypoints.slice(0, count + 1) : waypoints;
}

function* lengthsOfLegs(waypoints: readonly UserWaypoint[]) {
  for (let i = 1; i < waypoints.length; i++)
    yield legLengthNm(waypoints[i - 1] as UserWaypoint, waypoints[i] as UserWaypoint);
}

/** Colour of a leg that is led round land. */
const SAFE = '#4ade80';
/** Colour of the closed stretches of a leg. */
export const DANGER = '#ff453a';
const FAINT_DASH = [4, 8];

/** The lines to draw for a route, in drawing order: later ones cover earlier ones. */
export function routeLines({ route, line, isActive, safeLegs, closedLegs, isThin }: DrawnRoute): ChartLine[] {
  const { color: colour } = route;
  const directPaths: LatLng[][] = [];
  /** For legs led round land: the direct line, faintly, and the way round. */
  const faintLines: ChartLine[] = [];
  const safeLines: ChartLine[] = [];
  for (const [i, to] of line.entries()) {
    const from = line[i - 1];
    if (!from) continue;
    const way = safeLegs[i - 1];
    if (way?.status === 'success') {
      faintLines.push({ path: [from, to], colour, width: 1, opacity: 0.2, dash: FAINT_DASH });
      safeLines.push({ path: way.points, colour: SAFE, width: isActive && !isThin ? 4 : 2, isCased: true });
    } else appendLeg(directPaths, from, to);
  }
  const lineStyle = isActive && !isThin ? { width: 4 } : { width: 2, opacity: 0.6 };
  const closedLines = closedLegs.map(
    ({ from, to, stretches }): ChartLine => ({
      path: [from, to],
      parts: stretches,
      colour: DANGER,
      width: isThin ? 3 : isActive ? 6 : 4,
      isCased: true,
    }),
  );
  const directLines = directPaths.map((path) => ({ path, colour, ...lineStyle, isCased: true }));
  return [...faintLines, ...directLines, ...safeLines, ...closedLines];
}

/**
 * Adds a leg to the last path if the leg begins where that path ends, so that a track with hundreds of legs is drawn as one
 * line.
 */
function appendLeg(paths: LatLng[][], from: LatLng, to: LatLng) {
  const lastPath = paths.at(-1);
  if (lastPath?.at(-1) === from) lastPath.push(to);
  else paths.push([from, to]);
}
