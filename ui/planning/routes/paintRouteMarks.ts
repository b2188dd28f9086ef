import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { CHART_FONT, INK, PAPER, TakenRoom } from '../../core/map/canvas/chartText';
import { type Mark, marksOf } from '../../core/map/canvas/mark';
import type { Frame } from '../../core/map/canvas/mercator';
import type { LegOverLand } from '../passage/landCrossings';
import { freeWaypoints } from './freeWaypoints';
import { DANGER, type DrawnRoute } from './routeLines';
import { boxRound, legPx, writeDistances } from './writeDistances';

/** What stands on the chart of a route beside its lines: a waypoint, or the warning where a leg meets land. */
export type RouteMark = LatLng & { route: DrawnRoute } & ({ index: number } | { overLand: LegOverLand });

const WAYPOINT_PX = 24;
const WARNING_PX = 22;

const BOLD = CHART_FONT.replace('11px', 'bold 11px');

/**
 * Paints the warnings, the waypoints and, where there is room left, the distances of all routes, and returns the hit
 * areas. The waypoints of the active route have marks of their own, which can be dragged.
 */
export function paintRouteMarks(
  context: CanvasRenderingContext2D,
  frame: Frame,
  routes: readonly DrawnRoute[],
): Mark<RouteMark>[] {
  const room = new TakenRoom(frame.width, frame.height);
  const shown: Mark<RouteMark>[] = [];
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.font = BOLD;
  for (const route of routes) {
    const free = freeWaypoints(route.route.waypoints, frame.worldPx);
    const waypoints = free.map(({ lat, lng, index }) => ({ lat, lng, index, route }));
    for (const mark of marksOf(frame, waypoints, WAYPOINT_PX / 2)) {
      room.take(boxRound(mark, WAYPOINT_PX, WAYPOINT_PX));
      if (route.isActive) continue;
      paintWaypoint(context, mark, route.route.color);
      shown.push(mark);
    }
  }
  for (const route of routes) {
    const warnings = route.overLand.flatMap((overLand) => {
      const [first] = overLand.land;
      if (!first) return [];
      // Beside the waypoints: a harbour's land is the most usual one to be crossed.
      const aside = Math.min(0.5, WAYPOINT_PX / legPx(frame, overLand.from, overLand.to));
      const part = Math.max(aside, Math.min(1 - aside, (first.from + first.to) / 2));
      return [{ ...placeOnLeg(overLand.from, overLand.to, part), route, overLand }];
    });
    for (const mark of marksOf(frame, warnings, WARNING_PX / 2)) {
      const box = boxRound(mark, WARNING_PX / 2, WARNING_PX / 2);
      if (
        shown.some(({ item, x, y }) => 'overLand' in item && Math.hypot(x - mark.x, y - mark.y) < WARNING_PX)
      )
        continue;
      room.take(box);
      paintWarning(context, mark);
      shown.push(mark);
    }
  }
  const activeFirst = [...routes].sort((a, b) => Number(b.isActive) - Number(a.isActive));
  for (const { route, isActive, safeLegs } of activeFirst) {
    context.globalAlpha = isActive ? 1 : 0.8;
    writeDistances(context, frame, route.waypoints, safeLegs, route.color, room);
  }
  context.globalAlpha = 1;
  context.textAlign = 'start';
  return shown.reverse();
}

function paintWaypoint(
  context: CanvasRenderingContext2D,
  { item, x, y }: Mark<{ index: number }>,
  colour: string,
) {
  context.globalAlpha = 0.8;
  context.beginPath();
  context.roundRect(x - WAYPOINT_PX / 2 + 1, y - WAYPOINT_PX / 2 + 1, WAYPOINT_PX - 2, WAYPOINT_PX - 2, 5);
  context.fillStyle = INK;
  context.fill();
  context.lineWidth = 2;
  context.strokeStyle = colour;
  context.stroke();
  context.fillStyle = PAPER;
  context.fillText(String(item.index + 1), x, y + 1);
  context.globalAlpha = 1;
}

/** An octagon, which means danger everywhere in the window. */
function paintWarning(context: CanvasRenderingContext2D, { x, y, radius }: Mark<unknown>) {
  context.beginPath();
  for (let corner = 0; corner < 8; corner++) {
    const angle = ((corner + 0.5) * Math.PI) / 4;
    context.lineTo(x + radius * Math.cos(angle), y + radius * Math.sin(angle));
  }
  context.closePath();
  context.fillStyle = DANGER;
  context.fill();
  context.lineWidth = 2;
  context.strokeStyle = INK;
  context.stroke();
  context.fillStyle = INK;
  context.fillRect(x - 1.5, y - 6, 3, 7);
  context.fillRect(x - 1.5, y + 3, 3, 3);
}
