import { chartLine, type LatLng, placeOnLeg } from '../../../common/sphere';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import type { LegOverLand } from '../passage/landCrossings';
import type { SafeLeg } from '../passage/useSafeLegs';
import type { UserRoute } from './userRoute';

export interface DrawnRoute {
  route: UserRoute;
  isActive: boolean;
  /** Of the active route only. */
  safeLegs: readonly SafeLeg[];
  /** Those that aren't led round it. */
  overLand: readonly LegOverLand[];
  /** Steps back behind the passage that was routed for it. */
  isThin?: boolean;
}

/** A leg that is led round land. */
const SAFE = '#4ade80';
/** The part of a leg that lies on land. */
export const DANGER = '#ff453a';

/** A route's lines, the lowest first. */
export function routeLines({ route, isActive, safeLegs, overLand, isThin }: DrawnRoute): ChartLine[] {
  const { color: colour, waypoints } = route;
  const direct: LatLng[][] = [];
  const straight: ChartLine[] = [];
  const safe: ChartLine[] = [];
  for (const [i, to] of waypoints.entries()) {
    const from = waypoints[i - 1];
    if (!from) continue;
    const way = safeLegs[i - 1];
    if (way?.status === 'success') {
      straight.push({ path: chartLine([from, to]), colour, width: 1, opacity: 0.2, dash: [4, 8] });
      safe.push({ path: chartLine(way.points), colour: SAFE, width: isThin ? 2 : 4, isCased: true });
    } else appendLeg(direct, from, to);
  }
  const look = isActive && !isThin ? { width: 4 } : { width: 2, opacity: 0.6 };
  const onLand = overLand.flatMap(({ from, to, land }) =>
    land.map((stretch): ChartLine => {
      const path = chartLine([placeOnLeg(from, to, stretch.from), placeOnLeg(from, to, stretch.to)]);
      return { path, colour: DANGER, width: isThin ? 3 : isActive ? 6 : 4, isCased: true };
    }),
  );
  const lines = direct.map((line) => ({ path: chartLine(line), colour, ...look, isCased: true }));
  return [...straight, ...lines, ...safe, ...onLand];
}

/** Joins consecutive legs into one line, because a track has hundreds. */
function appendLeg(lines: LatLng[][], from: LatLng, to: LatLng) {
  const last = lines.at(-1);
  if (last?.at(-1) === from) last.push(to);
  else lines.push([from, to]);
}
