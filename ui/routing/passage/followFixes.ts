import { haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Boat, BoatPosition } from '../../core/session/useBoat';
import { MAX_ACCURACY_M, MAX_SPEEDS } from './wayAhead';

/** Two right fixes can be so far apart at once, if one of them is less accurate. */
const MAX_ERROR_NM = 2;

/** So long at most: the last fix may have been the wrong one. */
const MAX_PASSED_MS = HOUR_MS;

/** After so long nothing is known any more of what she has sailed since the former track. */
const MAX_AWAY_MS = 6 * HOUR_MS;

interface Track {
  /** The boat at its last position. */
  boat: Boat;
  sinceMs: number;
  atMs: number;
}

export interface TrustedBoat {
  boat: Boat;
  /**
   * "away" to a place that no earlier fix confirms: the first one, also after an hour without any, or one where she can't have sailed, because
   * she is seen there for long. "back" from wrong fixes, as from the first ones of a receiver that was off.
   */
  jump?: 'away' | 'back';
}

function canBeAt(position: BoatPosition, { boat, atMs }: Track, speedKn: number): boolean {
  const { lat, lng } = boat.position ?? position;
  const sailedNm = (MAX_SPEEDS * speedKn * Math.abs(position.at - atMs)) / HOUR_MS;
  return haversineNm(lat, lng, position.lat, position.lng) <= MAX_ERROR_NM + sailedNm;
}

/**
 * Returns a function that passes over wrong fixes: it gives the boat as she was at the last right one. Of two places between which she
 * can't have sailed, that at which she has been seen for longer is right.
 */
export function followFixes(): (boat: Boat, speedKn: number) => TrustedBoat {
  let last: Track | null = null;
  let former: Track | null = null;
  let elsewhereSinceMs: number | null = null;
  return (boat, speedKn) => {
    const { position } = boat;
    if (!position || (position.accuracyM ?? 0) > MAX_ACCURACY_M) return { boat };
    const atMs = position.at;
    if (!last || canBeAt(position, last, speedKn)) {
      // A computer that wakes up can report the place of the evening before once more. So what was seen before doesn't confirm it.
      const known = last && atMs - last.atMs <= MAX_PASSED_MS ? last : null;
      last = { boat, sinceMs: known?.sinceMs ?? atMs, atMs };
      elsewhereSinceMs = null;
      return known ? { boat } : { boat, jump: 'away' };
    }
    if (former && atMs - former.atMs < MAX_AWAY_MS && canBeAt(position, former, speedKn)) {
      last = { boat, sinceMs: former.sinceMs, atMs };
      [former, elsewhereSinceMs] = [null, null];
      return { boat, jump: 'back' };
    }
    elsewhereSinceMs ??= atMs;
    const lastedMs = last.atMs - last.sinceMs;
    if (atMs - elsewhereSinceMs < Math.min(MAX_PASSED_MS, lastedMs)) return { boat: last.boat };
    former = last;
    last = { boat, sinceMs: elsewhereSinceMs, atMs };
    elsewhereSinceMs = null;
    return { boat, jump: lastedMs < MAX_PASSED_MS ? 'back' : 'away' };
  };
}
