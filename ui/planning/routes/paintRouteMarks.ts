import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { CHART_FONT, INK, OccupiedSpace, PAPER } from '../../core/map/canvas/chartText';
import { type Mark, marksOf } from '../../core/map/canvas/mark';
import type { Frame } from '../../core/map/canvas/mercator';
import type { ClosedLeg } from '../passage/closedLegs';
import { DANGER, type DrawnRoute } from './routeLines';
import { spacedWaypoints } from './spacedWaypoints';
import { boxAround, legPx, writeDistances } from './writeDistances';

/** A mark on a route's line: a waypoint, or the warning of a closed leg. */
export type RouteMark = LatLng & { route: DrawnRoute } & ({ index: number } | { closedLeg: ClosedLeg });

const WAYPOINT_PX = 24;
const WARNING_PX = 22;

/** From a file with thousands of routes the marks would cover each other: beyond this number only those that have room are painted. */
export const MANY_ROUTES = 200;

const BOLD = CHART_FONT.replace('11px', 'bold 11px');

/**
 * Paints the waypoints and warnings of all routes, and the distances where there is room. Returns the hit areas. The
 * active route's waypoints aren't painted: `ActiveWaypoints` has marks for them that can be dragged.
 */
export function paintRouteMarks(
  context: CanvasRenderingContext2D,
  frame: Frame,
  routes: readonly DrawnRoute[],
  room: OccupiedSpace,
): Mark<RouteMark>[] {
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.font = BOLD;
  const takenCells = routes.length > MANY_ROUTES ? new Set<number>() : undefined;
  const waypoints = routes.flatMap((route) => paintWaypoints(context, frame, route, room, takenCells));
  const warnings = paintWarnings(context, frame, routes, room);
  const activeFirst = [...routes].sort((a, b) => Number(b.isActive) - Number(a.isActive));
  for (const { route, line, isActive, safeLegs } of activeFirst) {
    context.globalAlpha = isActive ? 1 : 0.8;
    writeDistances(context, frame, line, safeLegs, route.color, room);
  }
  context.globalAlpha = 1;
  context.textAlign = 'start';
  return [...waypoints, ...warnings].reverse(); // the topmost first
}

function paintWaypoints(
  context: CanvasRenderingContext2D,
  frame: Frame,
  route: DrawnRoute,
  room: OccupiedSpace,
  takenCells?: Set<number>,
): Mark<RouteMark>[] {
  const waypoints = spacedWaypoints(route.route.waypoints, frame.worldPx, takenCells);
  const marks = marksOf(
    frame,
    waypoints.map(({ lat, lng, index }) => ({ lat, lng, index, route })),
    WAYPOINT_PX / 2,
  );
  for (const mark of marks) {
    room.take(boxAround(mark, WAYPOINT_PX, WAYPOINT_PX));
    if (!route.isActive) paintWaypoint(context, mark, route.route.color);
  }
  return route.isActive ? [] : marks;
}

/** Where to warn of a closed leg: in the middle of its first closed stretch, but clear of the waypoints' marks. */
function warningPlace(frame: Frame, { from, to, stretches }: ClosedLeg): LatLng | null {
  const [firstStretch] = stretches;
  if (!firstStretch) return null;
  const waypointPart = Math.min(0.5, WAYPOINT_PX / legPx(frame, from, to));
  const middle = (firstStretch.from + firstStretch.to) / 2;
  return placeOnLeg(from, to, Math.max(waypointPart, Math.min(1 - waypointPart, middle)));
}

/** Paints a warning for each closed leg, unless it would overlap another warning. */
function paintWarnings(
  context: CanvasRenderingContext2D,
  frame: Frame,
  routes: readonly DrawnRoute[],
  room: OccupiedSpace,
): Mark<RouteMark>[] {
  const warnings = routes.flatMap((route) =>
    route.closedLegs.flatMap((closedLeg) => {
      const place = warningPlace(frame, closedLeg);
      return place ? [{ ...place, route, closedLeg }] : [];
    }),
  );
  const roomAmongWarnings = new OccupiedSpace(frame.width, frame.height);
  return marksOf(frame, warnings, WARNING_PX / 2).filter((mark) => {
    const box = boxAround(mark, WARNING_PX, WARNING_PX);
    if (!roomAmongWarnings.isFree(box)) return false;
    roomAmongWarnings.take(box);
    room.take(box);
    paintWarning(context, mark);
    return true;
  });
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

/** Paints an octagon with an exclamation mark, the program's sign for danger. */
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
