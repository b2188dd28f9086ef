import { RAD } from '../../../common/angles';
import { BEATS_WELL_KTS, ENGINE_KTS, MIN_SAILING_WIND_KTS, MOTORING_FLOOR_KTS } from '../isochroneConfig';
import { type Polar, polarSpeed, speedsKey } from '../polar/polar';

/** A polar as lookup tables for every degree and half knot, because the router reads it millions of times. */
export interface BoatSpeeds {
  /** Knots under sail at a true wind angle from 0 to 180; 0 in wind too light to sail. */
  sailing(twa: number, tws: number): number;
  /**
   * Knots under engine: `ENGINE_KTS` in light wind. In wind in which she beats well, only `MOTORING_FLOOR_KTS` are assumed, so that
   * she sails. In between the speed falls evenly, so that a little more wind never costs hours.
   */
  underEngine(tws: number): number;
  /** Velocity made good under sail alone in a direction at that angle to the wind, on one course or by tacking. */
  madeGoodSailing(angle: number, tws: number): number;
  /** Like `madeGoodSailing`, but under engine where that is faster. */
  madeGood(angle: number, tws: number): number;
  /** The wind angles with the best velocity made good upwind and downwind. */
  bestAngles(tws: number): { upwind: number; downwind: number };
  maxSpeedKn: number;
}

const STEP_KN = 0.5;
const ANGLES = 181;
const COS = Float64Array.from({ length: 720 }, (_, degrees) => Math.cos(degrees * RAD));
const cosine = (degrees: number) => COS[(degrees + 720) % 720] as number;

/**
 * Converts the boat speed at each wind angle to the velocity made good at that angle. By tacking or gybing between two
 * headings, a boat makes good any velocity on the straight line between their points in the polar diagram. So the
 * result is the convex hull of the polar curve.
 */
function convexOutline(speeds: Float64Array): Float64Array {
  /** The farthest extent of the curve in each direction: the support function of the convex hull. */
  const support = new Float64Array(360);
  for (let direction = 0; direction < 360; direction += 2) {
    let max = 0;
    for (let heading = -180; heading < 180; heading++) {
      max = Math.max(max, (speeds[Math.abs(heading)] as number) * cosine(heading - direction));
    }
    support[direction] = max;
  }
  return Float64Array.from({ length: ANGLES }, (_, angle) => {
    let min = Number.POSITIVE_INFINITY;
    for (let direction = 0; direction < 360; direction += 2) {
      const along = cosine(angle - direction);
      if (along > 0.05) min = Math.min(min, (support[direction] as number) / along);
    }
    return min;
  });
}

const cache = new WeakMap<Polar, BoatSpeeds>();
/** The tables made last. Each task brings a worker a new copy of the polar, mostly with the same speeds. */
let latest: { key: string; speeds: BoatSpeeds } | null = null;

/** The speed tables of a polar, cached for as long as the polar object lives. */
export function boatSpeeds(polar: Polar): BoatSpeeds {
  const cached = cache.get(polar);
  if (cached) return cached;
  const key = speedsKey(polar);
  if (latest?.key !== key) latest = { key, speeds: speedTables(polar) };
  cache.set(polar, latest.speeds);
  return latest.speeds;
}

function speedTables(polar: Polar): BoatSpeeds {
  const winds = Math.ceil(Math.max(...polar.tws) / STEP_KN) + 1;
  const rows = Array.from({ length: winds }, (_, wind) =>
    Float64Array.from({ length: ANGLES }, (_, twa) => polarSpeed(polar, twa, wind * STEP_KN)),
  );
  const sailingOutlines: Float64Array[] = [];
  const outlines: Float64Array[] = [];
  const bestAnglesCache: { upwind: number; downwind: number }[] = [];
  const nearestRow = (tws: number) => Math.min(winds - 1, Math.round(tws / STEP_KN));
  const outlineAt = (outline: Float64Array, angle: number) =>
    outline[Math.min(180, Math.round(angle))] as number;

  /** Made good under sail by wind and angle, between the degrees. */
  const sailingOutlineAt = (wind: number, angle: number) => {
    sailingOutlines[wind] ??= convexOutline(rows[wind] as Float64Array);
    const outline = sailingOutlines[wind] as Float64Array;
    const degree = Math.min(ANGLES - 2, Math.floor(angle));
    const made = outline[degree] as number;
    return made + ((outline[degree + 1] as number) - made) * (angle - degree);
  };
  /** Knots under engine in the wind of each row. */
  const engineSpeeds = rows.map((row) => {
    const toWindward = row.reduce((most, speed, twa) => Math.max(most, speed * cosine(twa)), 0);
    const [from, until] = BEATS_WELL_KTS;
    const share = Math.min(1, Math.max(0, (toWindward - from) / (until - from)));
    return ENGINE_KTS + share * (MOTORING_FLOOR_KTS - ENGINE_KTS);
  });

  return {
    sailing(twa, tws) {
      if (tws < MIN_SAILING_WIND_KTS) return 0;
      const wind = Math.min(winds - 1, tws / STEP_KN);
      const low = Math.floor(wind);
      const angle = Math.min(ANGLES - 2, Math.floor(twa));
      const part = twa - angle;
      const lighter = rows[low] as Float64Array;
      const stronger = rows[Math.min(winds - 1, low + 1)] as Float64Array;
      const inLighter = (lighter[angle] as number) * (1 - part) + (lighter[angle + 1] as number) * part;
      const inStronger = (stronger[angle] as number) * (1 - part) + (stronger[angle + 1] as number) * part;
      return inLighter + (inStronger - inLighter) * (wind - low);
    },
    underEngine(tws) {
      if (tws < MIN_SAILING_WIND_KTS) return ENGINE_KTS;
      const wind = Math.min(winds - 1, tws / STEP_KN);
      const low = Math.floor(wind);
      const inLighter = engineSpeeds[low] as number;
      return inLighter + ((engineSpeeds[low + 1] ?? inLighter) - inLighter) * (wind - low);
    },
    madeGoodSailing(angle, tws) {
      if (tws < MIN_SAILING_WIND_KTS) return 0;
      const wind = Math.min(winds - 1, tws / STEP_KN);
      const low = Math.floor(wind);
      const inLighter = sailingOutlineAt(low, angle);
      return wind === low
        ? inLighter
        : inLighter + (sailingOutlineAt(low + 1, angle) - inLighter) * (wind - low);
    },
    madeGood(angle, tws) {
      if (tws < MIN_SAILING_WIND_KTS) return ENGINE_KTS;
      const wind = nearestRow(tws);
      outlines[wind] ??= convexOutline(
        (rows[wind] as Float64Array).map((speed) => Math.max(speed, engineSpeeds[wind] as number)),
      );
      return outlineAt(outlines[wind] as Float64Array, angle);
    },
    bestAngles(tws) {
      const wind = nearestRow(tws);
      const row = rows[wind] as Float64Array;
      const gain = (twa: number) => (row[twa] as number) * cosine(twa);
      bestAnglesCache[wind] ??= Array.from(row.keys()).reduce(
        (bestSoFar, twa) => ({
          upwind: gain(twa) > gain(bestSoFar.upwind) ? twa : bestSoFar.upwind,
          downwind: gain(twa) < gain(bestSoFar.downwind) ? twa : bestSoFar.downwind,
        }),
        { upwind: 45, downwind: 180 },
      );
      return bestAnglesCache[wind] as { upwind: number; downwind: number };
    },
    maxSpeedKn: Math.max(ENGINE_KTS, ...polar.speeds.flat()),
  };
}
