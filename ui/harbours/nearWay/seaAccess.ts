import type { LatLng } from '../../../common/sphere';
import { findLandOnLegs, findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import type { SeaAccess } from './harboursNearWay';

/** Places to look at for a way, about a fifth of a second's work: what takes longer is no refuge. */
const PATIENCE = 20_000;
const MOST_KNOWN = 2000;

const known = new Map<string, number | null>();

/** The same ways are asked for again with each harbour that becomes known. */
async function milesByWater(from: LatLng, to: LatLng): Promise<number | null> {
  const ends = [from, to].map(({ lat, lng }) => ({ lat, lng })) as [LatLng, LatLng];
  const key = JSON.stringify(ends);
  const before = known.get(key);
  if (before !== undefined) return before;
  const ways = await findWaysRoundLand(...ends, { patience: PATIENCE }).catch(() => []); // given up
  const nm = ways[0]?.distanceNm ?? null;
  if (known.size > MOST_KNOWN) known.clear();
  known.set(key, nm);
  return nm;
}

export const seaAccess: SeaAccess = { findLand: findLandOnLegs, milesByWater };
