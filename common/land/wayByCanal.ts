import { haversineNm, type LatLng, pathLengthNm } from '../sphere';
import { CANALS, type CanalId } from './canals';
import { waysRoundLand } from './waysRoundLand';

export interface WayByCanal {
  canal: CanalId;
  distanceNm: number;
}

/** A way through a canal must be this much shorter than the way round. */
const WORTHWHILE = 0.9;

/** Canals that lie farther off the direct line aren't tried: their way is over twice as long, plus this distance. */
const MAX_DETOUR_NM = 100;

const byLength = (a: { atLeastNm: number }, b: { atLeastNm: number }) => a.atLeastNm - b.atLeastNm;

const distance = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/**
 * Returns the way through the canal that shortens a passage, or null if none does. `roundNm` is the length of the way round land,
 * `Infinity` if there is none.
 */
export function wayByCanal(from: LatLng, to: LatLng, roundNm: number): WayByCanal | null {
  const candidates = CANALS.map(({ id, line }) => {
    const nm = pathLengthNm(line);
    const [mouth, otherMouth] = [line[0], line.at(-1)] as [LatLng, LatLng];
    const ways = [
      { id, nm, entry: mouth, exit: otherMouth },
      { id, nm, entry: otherMouth, exit: mouth },
    ].map((way) => ({ ...way, atLeastNm: distance(from, way.entry) + nm + distance(way.exit, to) }));
    return ways.sort(byLength)[0] as (typeof ways)[number];
  }).sort(byLength);
  let best: WayByCanal | null = null;
  let atMostNm = Math.min(WORTHWHILE * roundNm, 2 * distance(from, to) + MAX_DETOUR_NM);
  for (const { id, nm, entry, exit, atLeastNm } of candidates) {
    if (atLeastNm >= atMostNm) break;
    const [before] = waysRoundLand(from, entry);
    const [after] = before ? waysRoundLand(exit, to) : [];
    const distanceNm = before && after ? before.distanceNm + nm + after.distanceNm : Number.POSITIVE_INFINITY;
    if (distanceNm >= atMostNm) continue;
    best = { canal: id, distanceNm };
    atMostNm = distanceNm;
  }
  return best;
}
