import { RAD } from '../angles';
import { type LandMask, rowOf } from './landMask';
import { crossingFraction, eachShoreNear } from './shoresNear';

/** Miles in a degree of longitude, for each 0.1° of latitude from the south pole. */
const MILES_EAST = Float64Array.from(
  { length: 1800 },
  (_, row) => 60 * Math.cos(((row + 0.5) / 10 - 90) * RAD),
);

/** A leg that comes closer than this, about a metre, touches land: the coordinates are no more precise. */
export const TOUCHING_NM = 5e-4;

/** Land is searched up to this distance first, and farther off only if there is none. */
const CLOSE_NM = 0.25;

/** Squared distance from a point to the segment from 0, 0 to dx, dy. */
function squareToLine(px: number, py: number, dx: number, dy: number): number {
  const length = dx * dx + dy * dy;
  const along = length === 0 ? 0 : Math.max(0, Math.min(1, (px * dx + py * dy) / length));
  const offX = px - along * dx;
  const offY = py - along * dy;
  return offX * offX + offY * offY;
}

/**
 * Smallest distance between a leg and land: 0 when it touches any, and at most `reachNm`, where the search ends. Both ends must
 * be at sea. Land closer than `tooNearNm` ends the search, too: then some may be closer still.
 */
export function clearanceNm(
  mask: LandMask,
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  reachNm: number,
  tooNearNm = 0,
): number {
  // Among many islets one is usually close by: then the others needn't be tested.
  if (reachNm > CLOSE_NM) {
    const closeNm = clearanceNm(mask, lat1, lng1, lat2, lng2, CLOSE_NM, tooNearNm);
    if (closeNm < CLOSE_NM) return closeNm;
  }
  const reachLat = reachNm / 60;
  const farthest = Math.max(Math.abs(lat1), Math.abs(lat2)) + reachLat;
  const fewestMiles = MILES_EAST[rowOf(farthest)] as number;
  const reachLng = reachNm / fewestMiles;
  const south = Math.min(lat1, lat2) - reachLat;
  const north = Math.max(lat1, lat2) + reachLat;
  const dy = lat2 - lat1;
  let nearest = reachNm * reachNm;
  const tooNear = tooNearNm * tooNearNm;
  eachShoreNear(
    mask,
    [lat1, lng1, lat2, lng2],
    reachLat,
    reachLng,
    ({ squares, corners }, first, end, x1, x2) => {
      const west = Math.min(x1, x2) - reachLng;
      const east = Math.max(x1, x2) + reachLng;
      const dx = x2 - x1;
      let square = nearest;
      // The cross product of the leg and a point within reach is at most this: most pieces of shore need no other test.
      const within = (Math.sqrt(square) / 60) * Math.sqrt(dx * dx + ((60 * dy) / fewestMiles) ** 2);
      // Plain variables: small arrays would be allocated by the million.
      for (let i = first; i < end; i++) {
        const corner = squares[i] as number;
        const ay = corners[corner + 1] as number;
        const by = corners[corner + 3] as number;
        if ((ay < south && by < south) || (ay > north && by > north)) continue;
        const ax = corners[corner] as number;
        const bx = corners[corner + 2] as number;
        if ((ax < west && bx < west) || (ax > east && bx > east)) continue;
        const a = dx * (ay - lat1) - dy * (ax - x1);
        const b = dx * (by - lat1) - dy * (bx - x1);
        if ((a > within && b > within) || (a < -within && b < -within)) continue;
        if (a > 0 !== b > 0 && crossingFraction(corners, corner, x1, lat1, x2, lat2) >= 0) {
          nearest = 0;
          return true;
        }
        const miles = MILES_EAST[rowOf(ay)] as number;
        const px = (x1 - ax) * miles;
        const py = (lat1 - ay) * 60;
        const qx = (x2 - ax) * miles;
        const qy = (lat2 - ay) * 60;
        const sx = (bx - ax) * miles;
        const sy = (by - ay) * 60;
        // Two segments that don't intersect are closest at an end point. The far end of this piece is tested with the next one.
        square = Math.min(
          square,
          squareToLine(-px, -py, qx - px, qy - py),
          squareToLine(px, py, sx, sy),
          squareToLine(qx, qy, sx, sy),
        );
      }
      nearest = square;
      return square < tooNear;
    },
  );
  return Math.sqrt(nearest);
}
