import { angleBetween } from '../../../common/compass';
import { haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { AIS_STALE_AGE_MS, type AisTarget, reckonedOn } from '../../traffic/ais/aisTarget';

const COMPARED_NM = 10;
/** Compass, camera and picture together. */
const BEARING_ERROR_DEG = 8;
/** A near ship that isn't quite where it told stands elsewhere in the picture: a tenth of a mile. */
const PLACE_ERROR_NM = 0.1;

/** A transponder in the direction in which the camera sees a ship. */
export interface AisMatch {
  target: AisTarget;
  distanceNm: number;
  /** Degrees true. */
  bearing: number;
}

interface Turned {
  /** Degrees true. */
  bearing: number;
  /** It looks too large to be farther off; null while that isn't known. */
  farthestNm: number | null;
}

/**
 * For each ship in sight the one that tells of itself there; null where none does. Near ships are found first, because
 * the camera doesn't see far.
 */
export function compareWithAis(
  seen: readonly Turned[],
  boat: LatLng,
  targets: readonly AisTarget[],
  now: number,
): (AisMatch | null)[] {
  const matches: (AisMatch | null)[] = seen.map(() => null);
  const near = targets
    .filter(({ timestamp }) => now - timestamp <= AIS_STALE_AGE_MS)
    .map((reported) => {
      const target = reckonedOn(reported, now);
      const way = [boat.lat, boat.lng, target.lat, target.lng] as const;
      return { target, distanceNm: haversineNm(...way), bearing: initialBearingDeg(...way) };
    })
    .filter(({ distanceNm }) => distanceNm <= COMPARED_NM)
    .sort((a, b) => a.distanceNm - b.distanceNm);
  for (const match of near) {
    const limit = BEARING_ERROR_DEG + (Math.atan2(PLACE_ERROR_NM, match.distanceNm) * 180) / Math.PI;
    const nearestNm = match.distanceNm - PLACE_ERROR_NM;
    const [best] = seen
      .map(({ bearing, farthestNm }, i) => ({ i, farthestNm, off: angleBetween(bearing, match.bearing) }))
      .filter(
        ({ i, farthestNm, off }) => !matches[i] && off <= limit && nearestNm <= (farthestNm ?? COMPARED_NM),
      )
      .sort((a, b) => a.off - b.off);
    if (best) matches[best.i] = match;
  }
  return matches;
}
