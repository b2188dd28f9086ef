import type { LatLng } from '../../../common/sphere';
import { findLandOnLegs, findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import type { SeaAccess } from './harboursNearWay';

/** Search steps before a way round land is given up, after about 0.2 seconds. A harbour that far away is no refuge. */
const MAX_SEARCH_STEPS = 20_000;
const MAX_CACHED = 2000;

/** Cache of distances by start and destination: each new harbour has the same ways measured again. */
const cachedNm = new Map<string, number | null>();

async function milesByWater(from: LatLng, to: LatLng): Promise<number | null> {
  const ends = [from, to].map(({ lat, lng }) => ({ lat, lng })) as [LatLng, LatLng];
  const key = JSON.stringify(ends);
  const cached = cachedNm.get(key);
  if (cached !== undefined) return cached;
  const ways = await findWaysRoundLand(...ends, { maxPlaces: MAX_SEARCH_STEPS }).catch(() => []); // given up
  const nm = ways[0]?.distanceNm ?? null;
  if (cachedNm.size > MAX_CACHED) cachedNm.clear();
  cachedNm.set(key, nm);
  return nm;
}

/** Checks for land and distances by water, worked out in a worker. */
export const seaAccess: SeaAccess = { findLand: findLandOnLegs, milesByWater };
