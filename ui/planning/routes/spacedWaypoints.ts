import { unwrapPath } from '../../../common/sphere';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import type { UserWaypoint } from './userRoute';

const ROOM_PX = 32;

export interface NumberedWaypoint extends UserWaypoint {
  index: number;
}

/** The waypoints that get a mark at this size of the world: both ends, and those that don't overlap another. */
export function spacedWaypoints(waypoints: readonly UserWaypoint[], worldPx: number): NumberedWaypoint[] {
  const cells = unwrapPath(waypoints).map(
    ({ lat, lng }) =>
      `${Math.round((mercatorX(lng) * worldPx) / ROOM_PX)},${Math.round((mercatorY(lat) * worldPx) / ROOM_PX)}`,
  );
  const last = cells.length - 1;
  const taken = new Set(cells.slice(-1));
  return waypoints.flatMap((waypoint, index) => {
    const cell = cells[index] as string;
    const isFree = index === 0 || index === last || !taken.has(cell);
    taken.add(cell);
    return isFree ? [{ ...waypoint, index }] : [];
  });
}
