import { angleBetween, RAD } from '../../../common/angles';
import { haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { AIS_STALE_AGE_MS, type AisTarget, deadReckoned } from '../../traffic/ais/aisTarget';

const COMPARED_NM = 10;
/** Error of a bearing from the camera, including that of the compass. */
const BEARING_ERROR_DEG = 8;
/** Error of a position by AIS. For a near ship it changes the bearing by many degrees. */
const POSITION_ERROR_NM = 0.1;

/** The AIS target of a ship that the camera sees, with its distance and bearing from the boat. */
export interface AisMatch {
  target: AisTarget;
  distanceNm: number;
  /** Degrees true. */
  bearing: number;
}

interface SeenBearing {
  /** Degrees true. */
  bearing: number;
  /** Maximum distance, by the ship's size in the image: farther off it would look smaller. Null while unknown. */
  farthestNm: number | null;
}

/**
 * Finds the AIS target for each ship that the camera sees; null for a ship without one. Of several targets in its direction the
 * nearest is taken, because the camera doesn't see far. A target that matches only within the error of its position comes after
 * all others.
 */
export function compareWithAis(
  detections: readonly SeenBearing[],
  boat: LatLng,
  targets: readonly AisTarget[],
  now: number,
): (AisMatch | null)[] {
  const matches: (AisMatch | null)[] = detections.map(() => null);
  const pairs = targets
    .filter(({ timestamp }) => now - timestamp <= AIS_STALE_AGE_MS)
    .flatMap((reported) => {
      const target = deadReckoned(reported, now);
      const match = {
        target,
        distanceNm: haversineNm(boat.lat, boat.lng, target.lat, target.lng),
        bearing: initialBearingDeg(boat.lat, boat.lng, target.lat, target.lng),
      };
      const positionErrorDeg = Math.atan2(POSITION_ERROR_NM, match.distanceNm) / RAD;
      return detections.flatMap(({ bearing, farthestNm }, i) => {
        const offDeg = angleBetween(bearing, match.bearing);
        const maxNm = Math.min(COMPARED_NM, (farthestNm ?? COMPARED_NM) + POSITION_ERROR_NM);
        const fits = offDeg <= BEARING_ERROR_DEG + positionErrorDeg && match.distanceNm <= maxNm;
        return fits ? [{ i, match, offDeg, isRough: offDeg > BEARING_ERROR_DEG }] : [];
      });
    })
    .sort(
      (a, b) =>
        Number(a.isRough) - Number(b.isRough) ||
        a.match.distanceNm - b.match.distanceNm ||
        a.offDeg - b.offDeg,
    );
  for (const { i, match } of pairs) {
    if (!matches[i] && !matches.includes(match)) matches[i] = match;
  }
  return matches;
}
