import { foldLongitude } from '../../../common/sphere';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import type { UserWaypoint } from './userRoute';

/** Height of a mark, and size of the grid cells that the chart is divided into. A mark takes its cell and the eight around it. */
const CELL_PX = 24;
/** Difference between the numbers of two neighbouring cells in a row; more than a column has at any zoom. */
const COLUMN = 2 ** 25;
const AROUND = [-COLUMN, 0, COLUMN].flatMap((column) => [column - 1, column, column + 1]);

/** A waypoint with its index in the route. */
export interface NumberedWaypoint extends UserWaypoint {
  index: number;
}

/**
 * The waypoints that get a mark when the whole world is `worldPx` wide: both ends, and the others that have room. With the cells that the
 * marks of other routes take, the ends need room, too.
 */
export function spacedWaypoints(
  waypoints: readonly UserWaypoint[],
  worldPx: number,
  cellsOfOthers?: Set<number>,
): NumberedWaypoint[] {
  const cellOf = (part: number) => Math.round((part * worldPx) / CELL_PX);
  const cells = waypoints.map(
    ({ lat, lng }) => cellOf(mercatorX(foldLongitude(lng))) * COLUMN + cellOf(mercatorY(lat)),
  );
  const takenCells = cellsOfOthers ?? new Set<number>();
  const takeRoom = (cell: number) => {
    if (takenCells.has(cell)) return false;
    for (const offset of AROUND) takenCells.add(cell + offset);
    return true;
  };
  const ends = new Set(cellsOfOthers ? [] : [0, cells.length - 1]);
  for (const index of ends) takeRoom(cells[index] as number);
  return waypoints.flatMap((waypoint, index) =>
    ends.has(index) || takeRoom(cells[index] as number) ? [{ ...waypoint, index }] : [],
  );
}
