import { haversineNm, type LatLng } from '../../../common/sphere';

/** Where a boat has slowed down, and whether she stays. */
export interface Rest extends LatLng {
  /** Null while she sails. */
  sinceMs: number | null;
  isLying: boolean;
}

/** She swings about her anchor, and a receiver errs. */
const SWING_NM = 0.15;
/** A boat at anchor sheers about in gusts; one that tacks is as slow for a moment. */
const SLOW_KN = 1.5;
const STAYS_MS = 60_000;

/** Follows a boat from one position to the next. Of a receiver that tells no speed the positions alone count. */
export function restOf(
  before: Rest | null,
  { lat, lng }: LatLng,
  speedKn: number | null,
  nowMs: number,
): Rest {
  const isSlow = speedKn === null || speedKn < SLOW_KN;
  const begun: Rest = { lat, lng, sinceMs: isSlow ? nowMs : null, isLying: false };
  if (!before) return begun;
  const hasLeft = haversineNm(before.lat, before.lng, lat, lng) > SWING_NM;
  if (before.isLying) return hasLeft ? { ...begun, isLying: speedKn !== null && isSlow } : before;
  if (!isSlow || hasLeft || before.sinceMs === null) return begun;
  return nowMs - before.sinceMs >= STAYS_MS ? { ...before, isLying: true } : before;
}
