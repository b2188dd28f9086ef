import { angleBetween, RAD } from '../../../common/angles';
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
 * For each ship in sight the one that tells of itself there; null where none does. The nearest is the likeliest, because
 * the camera doesn't see far, but only where no other fits better than roughly.
 */
export function compareWithAis(
  seen: readonly Turned[],
  boat: LatLng,
  targets: readonly AisTarget[],
  now: number,
): (AisMatch | null)[] {
  const matches: (AisMatch | null)[] = seen.map(() => null);
  const pairs = targets
    .filter(({ timestamp }) => now - timestamp <= AIS_STALE_AGE_MS)
    .flatMap((reported) => {
      const target = reckonedOn(reported, now);
      const way = [boat.lat, boat.lng, target.lat, target.lng] as const;
      const match = { target, distanceNm: haversineNm(...way), bearing: initialBearingDeg(...way) };
      const placeErrorDeg = Math.atan2(PLACE_ERROR_NM, match.distanceNm) / RAD;
      return seen.flatMap(({ bearing, farthestNm }, i) => {
        const off = angleBetween(bearing, match.bearing);
        const mostNm = Math.min(COMPARED_NM, (farthestNm ?? COMPARED_NM) + PLACE_ERROR_NM);
        const fits = off <= BEARING_ERROR_DEG + placeErrorDeg && match.distanceNm <= mostNm;
        return fits ? [{ i, match, off, isRough: off > BEARING_ERROR_DEG }] : [];
      });
    })
    .sort(
      (a, b) =>
        Number(a.isRough) - Number(b.isRough) || a.match.distanceNm - b.match.distanceNm || a.off - b.off,
    );
  for (const { i, match } of pairs) {
    if (!matches[i] && !matches.includes(match)) matches[i] = match;
  }
  return matches;
}
