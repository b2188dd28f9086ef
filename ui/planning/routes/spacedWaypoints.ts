import { unwrapPath } from '../../../common/sphere';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import type { UserWaypoint } from './userRoute';

/** Size of the grid cells that the chart is divided into. Each has room for one mark. */
const CELL_PX = 32;

/** A waypoint with its index in the route. */
export interface NumberedWaypoint extends UserWaypoint {
  index: number;
}

/** The waypoints that get a mark when the whole world is `worldPx` wide: both ends, and the others that have room. */
export function spacedWaypoints(waypoints: readonly UserWaypoint[], worldPx: number): NumberedWaypoint[] {
  const cells = unwrapPath(waypoints).map(
    ({ lat, lng }) =>
      `${Math.round((mercatorX(lng) * worldPx) / CELL_PX)},${Math.round((mercatorY(lat) * worldPx) / CELL_PX)}`,
  );
  const lastIndex = cells.length - 1;
  const usedCells = new Set(cells.slice(-1));
  return waypoints.flatMap((waypoint, index) => {
    const cell = cells[index] as string;
    const hasMark = index === 0 || index === lastIndex || !usedCells.has(cell);
    usedCells.add(cell);
    return hasMark ? [{ ...waypoint, index }] : [];
  });
}
