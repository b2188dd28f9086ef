import { REFUGE_PLACES } from '../../../common/land/gaveUp';
import { haversineNm, type LatLng, pathLengthNm } from '../../../common/sphere';
import { isNearLand } from '../../geo/land/landNearby';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import type { KnownHarbour } from './knownHarbours';

/** A boat that lies farther off the shore is hove to, or waits for the tide. */
const INSHORE_NM = 0.25;
/** Up to this far from her berth a harbour's position can be. */
const HARBOUR_NM = 1.6;
/** The same by water. A position on land, such as that of the town, is less exact. */
const AFLOAT_NM = { onWater: 0.5, onLand: 1 };
/** A way round a mole is longer than the straight line by less than this, one round the headland before the next bay by more. */
const ROUND_MOLE_NM = 0.2;

/** Nearer than this by the straight way, a boat lies in the harbour. By the nearest water of the coarse coastline it can seem a mile. */
export const IN_HARBOUR_NM = 0.2;

/** Where a boat floats, by the coastline, if the water at her berth is that of a harbour; null if it is another bay's. */
async function placeInHarbour(berth: LatLng, { lat, lng }: LatLng): Promise<LatLng | null> {
  const options = { maxPlacesVisited: REFUGE_PLACES };
  const [way] = await findWaysRoundLand(berth, { lat, lng }, options).catch(() => []);
  if (!way) return null;
  const [startNm, endNm] = way.inlandNm;
  const afloat = way.points.slice(startNm > 0 ? 1 : 0, endNm > 0 ? -1 : undefined);
  const [from = berth, to = from] = [afloat[0], afloat.at(-1)];
  const nm = pathLengthNm(afloat);
  const isSame =
    nm <= AFLOAT_NM[endNm > 0 ? 'onLand' : 'onWater'] &&
    nm <= haversineNm(from.lat, from.lng, to.lat, to.lng) + ROUND_MOLE_NM;
  return isSame ? (startNm < IN_HARBOUR_NM ? from : berth) : null;
}

/**
 * Returns the harbours, the one in which a boat lies with her own position if only an approximate one is known. That can be a mile off,
 * and on land.
 */
export async function withHarbourOfBerth(
  harbours: readonly KnownHarbour[],
  { lat, lng }: LatLng,
): Promise<readonly KnownHarbour[]> {
  if (!isNearLand({ lat, lng }, INSHORE_NM)) return harbours;
  const near = harbours
    .map((harbour) => ({ harbour, nm: haversineNm(lat, lng, harbour.lat, harbour.lng) }))
    .filter(({ nm }) => nm <= HARBOUR_NM)
    .sort((a, b) => a.nm - b.nm);
  for (const { harbour, nm } of near) {
    if (nm <= IN_HARBOUR_NM) break;
    const place = harbour.isApproximate ? await placeInHarbour({ lat, lng }, harbour) : null;
    if (place)
      return harbours.map((other) =>
        other === harbour ? { ...harbour, lat: place.lat, lng: place.lng, isApproximate: false } : other,
      );
  }
  return harbours;
}
