import { RAD } from '../../../common/angles';
import { type LatLng, longitudeDifference } from '../../../common/sphere';
import type { RoutePoint } from '../isochroneResult';

/** A place within this distance counts as on the passage. */
const ON_PASSAGE_NM = 20;

/** When the boat passes closest to a place; null if it isn't on the passage. */
export function timeNearPlace(points: readonly RoutePoint[], { lat, lng }: LatLng): number | null {
  const nmPerDegreeEast = 60 * Math.cos(lat * RAD);
  let nearestNm = ON_PASSAGE_NM;
  let nearestTime: number | null = null;
  for (const [i, b] of points.entries()) {
    const a = points[i - 1];
    if (!a) continue;
    // On a plane, in miles east and north: the way from the place to the start of the leg, then the leg itself.
    const [x, y] = [longitudeDifference(lng, a.lng) * nmPerDegreeEast, (a.lat - lat) * 60];
    const [dx, dy] = [longitudeDifference(a.lng, b.lng) * nmPerDegreeEast, (b.lat - a.lat) * 60];
    const lengthSquared = dx * dx + dy * dy;
    if (lengthSquared === 0) continue;
    const part = Math.max(0, Math.min(1, -(x * dx + y * dy) / lengthSquared));
    const distanceNm = Math.hypot(x + part * dx, y + part * dy);
    if (distanceNm >= nearestNm) continue;
    nearestNm = distanceNm;
    nearestTime = a.time + part * (b.time - a.time);
  }
  return nearestTime;
}
