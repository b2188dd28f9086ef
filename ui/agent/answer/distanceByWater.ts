import type { LatLng } from '../../../common/sphere';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';

const MAX_CACHED = 200;
/** Cache of distances by start and destination. */
const cachedDistances = new Map<string, Promise<number | null>>();

/**
 * Returns the distance from one place to another round land; null if there is no way by water. Rejects if the search
 * fails, which isn't cached.
 */
export function distanceByWaterNm(from: LatLng, to: LatLng): Promise<number | null> {
  const ends = [from, to].map(({ lat, lng }) => ({ lat, lng })) as [LatLng, LatLng];
  const key = JSON.stringify(ends);
  const cached = cachedDistances.get(key);
  if (cached) return cached;
  const distanceNm = findWaysRoundLand(...ends).then(([best]) => best?.distanceNm ?? null);
  if (cachedDistances.size >= MAX_CACHED) cachedDistances.clear();
  cachedDistances.set(key, distanceNm);
  distanceNm.catch(() => cachedDistances.delete(key));
  return distanceNm;
}
