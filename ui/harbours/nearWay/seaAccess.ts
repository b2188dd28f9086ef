import { hasGivenUp, REFUGE_PLACES } from '../../../common/land/gaveUp';
import { TOWN_NM } from '../../../common/land/inlandEnds';
import type { LatLng } from '../../../common/sphere';
import { findClosedStretches, findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import { type KnownHarbour, leadsToHarbour, type SeaAccess } from './harboursNearWay';

const MAX_CACHED = 2000;

/** Cache of distances by start and destination: each update of a list of harbours needs the same distances again. */
const cachedNm = new Map<string, number | null>();

async function milesByWater(from: LatLng, to: LatLng & Partial<KnownHarbour>): Promise<number | null> {
  const ends = [from, to].map(({ lat, lng }) => ({ lat, lng })) as [LatLng, LatLng];
  const key = JSON.stringify([...ends, to.isOnlyInOsm]);
  const cached = cachedNm.get(key);
  if (cached !== undefined) return cached;
  const ways = await findWaysRoundLand(...ends, { maxPlacesVisited: REFUGE_PLACES }).catch((error) =>
    hasGivenUp(error) ? [] : null,
  );
  if (!ways) return null; // not cached: the search itself failed, so it is tried again
  const [way] = ways;
  const nm = way && leadsToHarbour(way, to, TOWN_NM) ? way.distanceNm : null;
  if (cachedNm.size > MAX_CACHED) cachedNm.clear();
  cachedNm.set(key, nm);
  return nm;
}

/** Finds land on straight lines, and distances by water, in a worker. */
export const seaAccess: SeaAccess = { findLand: findClosedStretches, milesByWater };
