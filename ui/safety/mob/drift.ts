import { directionOf, RAD } from '../../../common/angles';
import { destinationPoint, type LatLng } from '../../../common/sphere';
import { DRIFT_ERROR } from '../../course/reckoning/deadReckoning';

/** Kinds of drifting persons (PIW: person in the water, PFD: life jacket) and objects, in the order of the panel's list. */
export const SAR_OBJECT_CATEGORIES = [
  'piwUnknown',
  'piwVerticalPfd',
  'piwHorizontalNoPfd',
  'liferaftEmpty',
  'liferaftLoaded',
  'skiff',
] as const;
export type SarObjectCategory = (typeof SAR_OBJECT_CATEGORIES)[number];

/** Leeway in cm/s is `slope` × wind in m/s + `intercept`. */
interface LeewayCoefficients {
  slope: number;
  intercept: number;
  /** Angle by which the drift may deviate from the wind's direction. */
  divergenceDeg: number;
  /** Standard deviation of the leeway, in cm/s. */
  sdLeeway: number;
}

const SAR_LEEWAY_COEFFICIENTS: Readonly<Record<SarObjectCategory, LeewayCoefficients>> = {
  piwUnknown: { slope: 1.17, intercept: 1.2, divergenceDeg: 30, sdLeeway: 2.5 },
  piwVerticalPfd: { slope: 1.37, intercept: 2.1, divergenceDeg: 28, sdLeeway: 2.8 },
  piwHorizontalNoPfd: { slope: 0.9, intercept: 0.9, divergenceDeg: 33, sdLeeway: 2 },
  liferaftEmpty: { slope: 4.9, intercept: 4.6, divergenceDeg: 20, sdLeeway: 4.5 },
  liferaftLoaded: { slope: 3.3, intercept: 3.2, divergenceDeg: 22, sdLeeway: 3.5 },
  skiff: { slope: 3.8, intercept: 2, divergenceDeg: 15, sdLeeway: 4 },
};

const MS_PER_KNOT = 0.514444;
const METRES_PER_CM = 0.01;

/** While the wind is unknown, the search area allows for a gale from any direction. */
const UNKNOWN_WIND_KN = 34;

/** What moves the person or object: wind and current are means over the time in the water. */
export interface DriftInputs {
  category: SarObjectCategory;
  /** Null while unknown. */
  wind: { speedKn: number; fromDeg: number } | null;
  current: MeanCurrent | UnknownCurrent;
}

/** An unknown current, with the speed that it may have in any direction. */
interface UnknownCurrent {
  upToKn: number;
}

/** A current, or the mean of several. */
export interface MeanCurrent {
  speedKn: number;
  toDeg: number;
  /** The mean speed along the track. It exceeds `speedKn` when the tide has turned and the track goes out and back. */
  alongWayKn?: number;
}

const STILL_WATER: MeanCurrent = { speedKn: 0, toDeg: 0 };

/** Uncertainty of where and when the person fell. */
export interface MarkUncertainty {
  /** Maximum distance of the fall from the mark. */
  metres: number;
  /** Maximum time from the fall to the alarm. */
  seconds: number;
}

/** The datum, where the search begins, and the ellipse around it to be searched. */
export interface DriftDatum {
  datumLat: number;
  datumLng: number;
  /** Half-axis of the ellipse along the drift. Despite the names, it can be the shorter one. */
  semiMajorM: number;
  /** Half-axis across the drift. */
  semiMinorM: number;
  driftHeadingDeg: number;
  driftDistanceM: number;
  /** If false, the ellipse is a circle that covers a drift in any direction. */
  isWindKnown: boolean;
  /** While the current is unknown, the speed up to which the ellipse covers it in any direction; else 0. */
  unknownCurrentKn: number;
  /** The part of both half-axes that comes from the mark's own uncertainty. */
  uncertaintyM: number;
}

interface Vector {
  east: number;
  north: number;
}

const vector = (length: number, towardsDeg: number): Vector => ({
  east: length * Math.sin(towardsDeg * RAD),
  north: length * Math.cos(towardsDeg * RAD),
});

/** Predicts how far somebody has drifted from the mark after `elapsedSec`, and the area to be searched. */
export function computeDriftDatum(
  { lat, lng }: LatLng,
  elapsedSec: number,
  { category, wind, current }: DriftInputs,
  uncertainty: MarkUncertainty = { metres: 0, seconds: 0 },
): DriftDatum {
  const { slope, intercept, divergenceDeg, sdLeeway } = SAR_LEEWAY_COEFFICIENTS[category];
  const leeway = (windKn: number) => (slope * windKn * MS_PER_KNOT + intercept) * METRES_PER_CM;
  const unknownCurrentKn = 'upToKn' in current ? current.upToKn : 0;
  const { speedKn, toDeg, alongWayKn = speedKn } = 'upToKn' in current ? STILL_WATER : current;
  const currentDrift = vector(speedKn * MS_PER_KNOT, toDeg);
  const windDrift = wind ? vector(leeway(wind.speedKn), wind.fromDeg + 180) : vector(0, 0);
  const east = currentDrift.east + windDrift.east;
  const north = currentDrift.north + windDrift.north;
  const driftMps = Math.hypot(east, north);
  const driftDistanceM = driftMps * elapsedSec;
  const driftHeadingDeg = driftDistanceM > 0 ? directionOf(east, north) : 0;
  const datum =
    driftDistanceM > 0 ? destinationPoint(lat, lng, driftHeadingDeg, driftDistanceM) : { lat, lng };
  const unknownWindMps = wind ? 0 : leeway(UNKNOWN_WIND_KN);
  const unknownWindDriftM = unknownWindMps * elapsedSec;
  const unknownCurrentMps = unknownCurrentKn * MS_PER_KNOT;
  const uncertaintyM =
    uncertainty.metres + (driftMps + unknownWindMps + unknownCurrentMps) * uncertainty.seconds;
  const unknownCurrentM = unknownCurrentMps * elapsedSec;
  // A tide that carries somebody out and back adds the error of the whole track, though it ends near the mark.
  const detourErrorM = DRIFT_ERROR * Math.max(0, alongWayKn - speedKn) * MS_PER_KNOT * elapsedSec;
  const leewayErrorM = sdLeeway * METRES_PER_CM * elapsedSec;
  // The half-axes are at least 150 m along the drift and 100 m across it.
  const driftErrorM = 100 + DRIFT_ERROR * (driftDistanceM + unknownWindDriftM) + leewayErrorM;
  const along = Math.max(driftErrorM, 150) + unknownWindDriftM + unknownCurrentM + detourErrorM;
  const across =
    Math.max(100 + Math.tan(divergenceDeg * RAD) * driftDistanceM, 100) + unknownCurrentM + detourErrorM;
  return {
    datumLat: datum.lat,
    datumLng: datum.lng,
    semiMajorM: along + uncertaintyM,
    semiMinorM: (wind ? across : along) + uncertaintyM,
    driftHeadingDeg,
    driftDistanceM,
    isWindKnown: wind !== null,
    unknownCurrentKn,
    uncertaintyM,
  };
}

/** The mean of currents over equally long intervals, ignoring unknown ones. Null when all are unknown. */
export function meanCurrent(currents: readonly (MeanCurrent | null)[]): MeanCurrent | null {
  const knownCurrents = currents.filter((current) => current !== null);
  if (knownCurrents.length === 0) return null;
  const vectors = knownCurrents.map(({ speedKn, toDeg }) => vector(speedKn, toDeg));
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / knownCurrents.length;
  const east = mean(vectors.map((current) => current.east));
  const north = mean(vectors.map((current) => current.north));
  return {
    speedKn: Math.hypot(east, north),
    toDeg: directionOf(east, north),
    alongWayKn: mean(knownCurrents.map(({ speedKn }) => speedKn)),
  };
}

/** Returns `n` points on the outline of an ellipse, clockwise from the end of its first axis. */
export function ellipsePolygon(
  { lat, lng }: LatLng,
  semiMajorM: number,
  semiMinorM: number,
  headingDeg: number,
  n = 64,
): LatLng[] {
  return Array.from({ length: n }, (_, k) => {
    const angle = (2 * Math.PI * k) / n;
    const along = vector(semiMajorM * Math.cos(angle), headingDeg);
    const across = vector(semiMinorM * Math.sin(angle), headingDeg + 90);
    const east = along.east + across.east;
    const north = along.north + across.north;
    return destinationPoint(lat, lng, directionOf(east, north), Math.hypot(east, north));
  });
}

/** The mean wind since somebody went overboard: a vector in knots, pointing downwind. */
export interface MeanWind extends Vector {
  /** Duration of the measurement. */
  seconds: number;
}

/** Adds a wind that has blown for the last `seconds` to the mean. */
export function withWind(
  mean: MeanWind | null,
  { speedKn, fromDeg }: { speedKn: number; fromDeg: number },
  seconds: number,
): MeanWind {
  const wind = vector(speedKn, fromDeg + 180);
  const before = mean ?? { ...wind, seconds: 0 };
  const totalSeconds = before.seconds + seconds;
  const weight = totalSeconds > 0 ? seconds / totalSeconds : 1;
  return {
    east: before.east + weight * (wind.east - before.east),
    north: before.north + weight * (wind.north - before.north),
    seconds: totalSeconds,
  };
}

/** The mean wind as speed and direction. */
export const windOf = (mean: MeanWind | null): DriftInputs['wind'] =>
  mean && {
    speedKn: Math.hypot(mean.east, mean.north),
    fromDeg: (directionOf(mean.east, mean.north) + 180) % 360,
  };
