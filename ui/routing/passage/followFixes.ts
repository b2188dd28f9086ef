import { haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Boat } from '../../core/session/useBoat';

/** Two right fixes can be so far apart at once, if one of them is less accurate. */
const MAX_ERROR_NM = 2;
/** A boat that seems to have sailed so many times her planned speed has got a wrong fix. */
const MAX_SPEEDS = 3;

/** So long at most: the last fix may have been the wrong one. */
const MAX_PASSED_MS = HOUR_MS;

/**
 * Returns a function that passes over wrong fixes: it gives the boat as she was at the last right one. Of two places between which she
 * can't have sailed, that at which she has been seen for longer is right.
 */
export function followFixes(): (boat: Boat, speedKn: number) => Boat {
  let last: { boat: Boat; sinceMs: number; atMs: number } | null = null;
  let elsewhereSinceMs: number | null = null;
  return (boat, speedKn) => {
    const [before, now] = [last?.boat.position, boat.position];
    if (!now) return boat;
    if (last && before) {
      const sailedNm = (MAX_SPEEDS * speedKn * Math.abs(now.at - last.atMs)) / HOUR_MS;
      const isElsewhere = haversineNm(before.lat, before.lng, now.lat, now.lng) > MAX_ERROR_NM + sailedNm;
      elsewhereSinceMs = isElsewhere ? (elsewhereSinceMs ?? now.at) : null;
      const longestMs = Math.min(MAX_PASSED_MS, last.atMs - last.sinceMs);
      if (elsewhereSinceMs !== null && now.at - elsewhereSinceMs < longestMs) return last.boat;
    }
    last = { boat, sinceMs: elsewhereSinceMs ?? last?.sinceMs ?? now.at, atMs: now.at };
    elsewhereSinceMs = null;
    return boat;
  };
}
