import { directionOf, RAD } from '../../../common/angles';
import { destinationPoint, type LatLng } from '../../../common/sphere';

/** What drifts, in the order of the list from which it is chosen. */
export const SAR_OBJECT_CATEGORIES = [
  'piwUnknown',
  'piwVerticalPfd',
  'piwHorizontalNoPfd',
  'liferaftEmpty',
  'liferaftLoaded',
  'skiff',
] as const;
export type SarObjectCategory = (typeof SAR_OBJECT_CATEGORIES)[number];

/** Leeway in cm/s is `slope` × wind in m/s + `intercept`; how far it strays, in degrees and cm/s. */
interface LeewayCoefficients {
  slope: number;
  intercept: number;
  divergenceDeg: number;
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
const CM = 0.01;

/** Without a known wind the search allows for one up to a gale, from anywhere. */
const UNKNOWN_WIND_KN = 34;

/** A mean over the time in the water. */
export interface DriftInputs {
  category: SarObjectCategory;
  /** Null while nobody knows the wind. */
  wind: { speedKn: number; fromDeg: number } | null;
  /** Null counts as none, which the sailor is told. */
  current: MeanCurrent | null;
}

interface MeanCurrent {
  speedKn: number;
  toDeg: number;
  /** The mean speed along a way that wasn't straight: the tide has turned. */
  alongWayKn?: number;
}

/** Of the way drifted, the part by which it may be wrong. */
const ASTRAY = 0.3;

/** The fall may have been somewhere else than at the mark, and before the alarm. */
export interface MarkDoubt {
  metres: number;
  seconds: number;
}

/** Where the search begins, and the ellipse that holds the drift. */
export interface DriftDatum {
  datumLat: number;
  datumLng: number;
  /** Half-axes: along the drift, and across it. Either can be the longer one. */
  semiMajorM: number;
  semiMinorM: number;
  driftHeadingDeg: number;
  driftDistanceM: number;
  /** False: the ellipse is a circle that holds a drift in every direction. */
  isWindKnown: boolean;
  /** The part of both half-axes that comes from doubt about the mark. */
  doubtM: number;
}

interface Vector {
  east: number;
  north: number;
}

const vector = (length: number, towardsDeg: number): Vector => ({
  east: length * Math.sin(towardsDeg * RAD),
  north: length * Math.cos(towardsDeg * RAD),
});

export function computeDriftDatum(
  { lat, lng }: LatLng,
  elapsedSec: number,
  { category, wind, current }: DriftInputs,
  doubt: MarkDoubt = { metres: 0, seconds: 0 },
): DriftDatum {
  const { slope, intercept, divergenceDeg, sdLeeway } = SAR_LEEWAY_COEFFICIENTS[category];
  const leeway = (windKn: number) => (slope * windKn * MS_PER_KNOT + intercept) * CM;
  const water = current ? vector(current.speedKn * MS_PER_KNOT, current.toDeg) : vector(0, 0);
  const air = wind ? vector(leeway(wind.speedKn), wind.fromDeg + 180) : vector(0, 0);
  const [east, north] = [water.east + air.east, water.north + air.north];
  const driftMps = Math.hypot(east, north);
  const driftDistanceM = driftMps * elapsedSec;
  const driftHeadingDeg = driftDistanceM > 0 ? directionOf(east, north) : 0;
  const datum =
    driftDistanceM > 0 ? destinationPoint(lat, lng, driftHeadingDeg, driftDistanceM) : { lat, lng };
  const unknownMps = wind ? 0 : leeway(UNKNOWN_WIND_KN);
  const unknownM = unknownMps * elapsedSec;
  const doubtM = doubt.metres + (driftMps + unknownMps) * doubt.seconds;
  const { speedKn = 0, alongWayKn = speedKn } = current ?? {};
  // Whoever was carried out and back is near the mark, but less surely so than at first.
  const turnedM = ASTRAY * Math.max(0, alongWayKn - speedKn) * MS_PER_KNOT * elapsedSec;
  const along =
    Math.max(100 + ASTRAY * (driftDistanceM + unknownM) + sdLeeway * CM * elapsedSec, 150) +
    unknownM +
    turnedM;
  const across = Math.max(100 + Math.tan(divergenceDeg * RAD) * driftDistanceM, 100) + turnedM;
  return {
    datumLat: datum.lat,
    datumLng: datum.lng,
    semiMajorM: along + doubtM,
    semiMinorM: (wind ? across : along) + doubtM,
    driftHeadingDeg,
    driftDistanceM,
    isWindKnown: wind !== null,
    doubtM,
  };
}

/** Of equally long times. Where one is unknown the others speak for it; null when nothing is known. */
export function meanCurrent(currents: readonly (MeanCurrent | null)[]): MeanCurrent | null {
  const known = currents.filter((current) => current !== null);
  if (known.length === 0) return null;
  const vectors = known.map(({ speedKn, toDeg }) => vector(speedKn, toDeg));
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / known.length;
  const east = mean(vectors.map((current) => current.east));
  const north = mean(vectors.map((current) => current.north));
  return {
    speedKn: Math.hypot(east, north),
    toDeg: directionOf(east, north),
    alongWayKn: mean(known.map(({ speedKn }) => speedKn)),
  };
}

/** The outline of an ellipse, clockwise from the end of its first axis. */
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
    const [east, north] = [along.east + across.east, along.north + across.north];
    return destinationPoint(lat, lng, directionOf(east, north), Math.hypot(east, north));
  });
}

/** The wind since somebody went overboard, as one vector in knots towards which it blows. */
export interface MeanWind extends Vector {
  /** For how long it was measured. */
  seconds: number;
}

/** A person drifts with all the wind since the fall, not with the last gust. */
export function withWind(
  mean: MeanWind | null,
  { speedKn, fromDeg }: { speedKn: number; fromDeg: number },
  seconds: number,
): MeanWind {
  const now = vector(speedKn, fromDeg + 180);
  const { east, north, seconds: before } = mean ?? { ...now, seconds: 0 };
  const total = before + seconds;
  const part = total > 0 ? seconds / total : 1;
  return { east: east + part * (now.east - east), north: north + part * (now.north - north), seconds: total };
}

export const windOf = (mean: MeanWind | null): DriftInputs['wind'] =>
  mean && {
    speedKn: Math.hypot(mean.east, mean.north),
    fromDeg: (directionOf(mean.east, mean.north) + 180) % 360,
  };
