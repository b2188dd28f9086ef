import { haversineNm, type LatLng } from '../../../common/sphere';

/** Position where the boat may have stopped. */
export interface RestingPlace extends LatLng {
  /** When the boat slowed down here; null while she sails. */
  sinceMs: number | null;
  /** The boat lies here: she has stayed for a minute, or has dragged here from where she lay. */
  isLying: boolean;
}

/** Maximum movement of a boat at anchor: the swing about the anchor and the error of the GPS receiver. */
const SWING_NM = 0.15;
/** Maximum speed of a boat that sheers about at anchor. A tacking boat is as slow, but only for a moment. */
const SLOW_KN = 1.5;
const MIN_STAY_MS = 60_000;

/** Updates the resting place with the boat's next position. Without a known speed only the positions count. */
export function updatedRestingPlace(
  before: RestingPlace | null,
  { lat, lng }: LatLng,
  speedKn: number | null,
  nowMs: number,
): RestingPlace {
  const isSlow = speedKn === null || speedKn < SLOW_KN;
  const newPlace: RestingPlace = { lat, lng, sinceMs: isSlow ? nowMs : null, isLying: false };
  if (!before) return newPlace;
  const hasLeft = haversineNm(before.lat, before.lng, lat, lng) > SWING_NM;
  // A boat at anchor that has moved away, but slowly, is dragging: she counts as lying at the new place.
  if (before.isLying) return hasLeft ? { ...newPlace, isLying: speedKn !== null && isSlow } : before;
  if (!isSlow || hasLeft || before.sinceMs === null) return newPlace;
  return nowMs - before.sinceMs >= MIN_STAY_MS ? { ...before, isLying: true } : before;
}
