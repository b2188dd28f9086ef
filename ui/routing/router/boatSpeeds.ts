import { RAD } from '../../../common/angles';
import { ENGINE_KTS, LEAST_SAILING_WIND_KTS, MOTORING_FLOOR_KTS } from '../isochroneConfig';
import { type Polar, polarSpeed } from '../polar/polar';

/** A polar worked out in advance for every degree and half knot, for a router that asks a million times. */
export interface BoatSpeeds {
  /** Knots under sail at a true wind angle from 0 to 180; none in less wind than anybody sails in. */
  sailing(twa: number, tws: number): number;
  /** Knots under engine, which drives her wherever she sails more slowly. */
  underEngine(twa: number, tws: number): number;
  /** Knots made good under sail alone, on one course or beating between two. */
  madeGoodSailing(angle: number, tws: number): number;
  /**
   * Knots made good in a direction at that angle to the wind, on one course or beating between two, by engine where
   * that is faster.
   */
  madeGood(angle: number, tws: number): number;
  /** The wind angles that gain most against the wind and before it. */
  bestAngles(tws: number): { upwind: number; downwind: number };
  fastest: number;
}

const STEP_KN = 0.5;
const ANGLES = 181;
const COS = Float64Array.from({ length: 720 }, (_, degrees) => Math.cos(degrees * RAD));
const cosine = (degrees: number) => COS[(degrees + 720) % 720] as number;

/**
 * What can be made good in each direction: the outline of all speeds, with its hollows bridged. For each side that the
 * outline is looked at from, it reaches as far as the fastest course; what lies within all these reaches is possible.
 */
function bridged(speeds: Float64Array): Float64Array {
  const reach = new Float64Array(360);
  for (let side = 0; side < 360; side += 2) {
    let most = 0;
    for (let heading = -180; heading < 180; heading++) {
      most = Math.max(most, (speeds[Math.abs(heading)] as number) * cosine(heading - side));
    }
    reach[side] = most;
  }
  return Float64Array.from({ length: ANGLES }, (_, angle) => {
    let least = Number.POSITIVE_INFINITY;
    for (let side = 0; side < 360; side += 2) {
      const along = cosine(angle - side);
      if (along > 0.05) least = Math.min(least, (reach[side] as number) / along);
    }
    return least;
  });
}

const known = new WeakMap<Polar, BoatSpeeds>();

export function boatSpeeds(polar: Polar): BoatSpeeds {
  const before = known.get(polar);
  if (before) return before;
  const winds = Math.ceil(Math.max(...polar.tws) / STEP_KN) + 1;
  const rows = Array.from({ length: winds }, (_, wind) =>
    Float64Array.from({ length: ANGLES }, (_, twa) => polarSpeed(polar, twa, wind * STEP_KN)),
  );
  const sailed: Float64Array[] = [];
  const madeGood: Float64Array[] = [];
  const best: { upwind: number; downwind: number }[] = [];
  const nearest = (tws: number) => Math.min(winds - 1, Math.round(tws / STEP_KN));
  const at = (outline: Float64Array, angle: number) => outline[Math.min(180, Math.round(angle))] as number;

  const made: BoatSpeeds = {
    sailing(twa, tws) {
      if (tws < LEAST_SAILING_WIND_KTS) return 0;
      const wind = Math.min(winds - 1, tws / STEP_KN);
      const low = Math.floor(wind);
      const angle = Math.min(ANGLES - 2, Math.floor(twa));
      const part = twa - angle;
      const lighter = rows[low] as Float64Array;
      const stronger = rows[Math.min(winds - 1, low + 1)] as Float64Array;
      const a = (lighter[angle] as number) * (1 - part) + (lighter[angle + 1] as number) * part;
      const b = (stronger[angle] as number) * (1 - part) + (stronger[angle + 1] as number) * part;
      return a + (b - a) * (wind - low);
    },
    underEngine(twa, tws) {
      return made.madeGoodSailing(twa, tws) < MOTORING_FLOOR_KTS ? ENGINE_KTS : MOTORING_FLOOR_KTS;
    },
    madeGoodSailing(angle, tws) {
      if (tws < LEAST_SAILING_WIND_KTS) return 0;
      const wind = nearest(tws);
      sailed[wind] ??= bridged(rows[wind] as Float64Array);
      return at(sailed[wind] as Float64Array, angle);
    },
    madeGood(angle, tws) {
      if (tws < LEAST_SAILING_WIND_KTS) return ENGINE_KTS;
      const wind = nearest(tws);
      madeGood[wind] ??= bridged(
        (rows[wind] as Float64Array).map((speed, twa) => Math.max(speed, made.underEngine(twa, tws))),
      );
      return at(madeGood[wind] as Float64Array, angle);
    },
    bestAngles(tws) {
      const wind = nearest(tws);
      const row = rows[wind] as Float64Array;
      const gain = (twa: number) => (row[twa] as number) * cosine(twa);
      best[wind] ??= Array.from(row.keys()).reduce(
        (found, twa) => ({
          upwind: gain(twa) > gain(found.upwind) ? twa : found.upwind,
          downwind: gain(twa) < gain(found.downwind) ? twa : found.downwind,
        }),
        { upwind: 45, downwind: 180 },
      );
      return best[wind] as { upwind: number; downwind: number };
    },
    fastest: Math.max(ENGINE_KTS, ...polar.speeds.flat()),
  };
  known.set(polar, made);
  return made;
}
