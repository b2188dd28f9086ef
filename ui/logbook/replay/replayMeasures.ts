import { directionOf, RAD } from '../../../common/angles';
import {
  chartLine,
  destinationPointNm,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  longitudeDifference,
  offLegNm,
  unwrapPath,
} from '../../../common/sphere';
import type { UserRoute } from '../../planning/routes/userRoute';
import type { LogEntry } from '../automatic/logbook';

/** The figures of a recorded crossing up to one of its log entries. Null means that nothing was logged. */
export interface ReplayStats {
  avgSpeedKts: number | null;
  maxSpeedKts: number | null;
  avgWindKts: number | null;
  maxWindKts: number | null;
  distanceTraveledNm: number;
  totalDistanceNm: number;
  distanceRemainingNm: number;
  elapsedMs: number;
  remainingMs: number;
}

/** Returns a function that takes a value and returns mean and maximum of all values so far. Null values don't count. */
function createRunningStats() {
  let sum = 0;
  let count = 0;
  let max = Number.NEGATIVE_INFINITY;
  return (value: number | null) => {
    if (value !== null) {
      sum += value;
      count++;
      max = Math.max(max, value);
    }
    return count > 0 ? { mean: sum / count, max } : { mean: null, max: null };
  };
}

/** Returns the figures for each entry. Computed once, because a replay shows up to 32 entries a second. */
export function computeReplayStats(entries: readonly LogEntry[]): readonly ReplayStats[] {
  const first = entries[0];
  const last = entries.at(-1);
  if (!first || !last) return [];
  const sailedNm: number[] = [];
  for (const [i, { lat, lng }] of entries.entries()) {
    const before = entries[i - 1];
    sailedNm.push(before ? (sailedNm[i - 1] ?? 0) + haversineNm(before.lat, before.lng, lat, lng) : 0);
  }
  const totalDistanceNm = sailedNm.at(-1) ?? 0;
  const startMs = Date.parse(first.timestamp);
  const endMs = Date.parse(last.timestamp);
  const speeds = createRunningStats();
  const winds = createRunningStats();
  return entries.map(({ speedKts, windSpeed, timestamp }, i) => {
    const speed = speeds(speedKts);
    const wind = winds(windSpeed);
    const distanceTraveledNm = sailedNm[i] ?? 0;
    return {
      avgSpeedKts: speed.mean,
      maxSpeedKts: speed.max,
      avgWindKts: wind.mean,
      maxWindKts: wind.max,
      distanceTraveledNm,
      totalDistanceNm,
      distanceRemainingNm: totalDistanceNm - distanceTraveledNm,
      elapsedMs: Date.parse(timestamp) - startMs,
      remainingMs: endMs - Date.parse(timestamp),
    };
  });
}

/** Maximum distance between the starts of a crossing and of a matching route, and between their ends. */
const SAME_PORT_NM = 5;

/** Returns the saved route whose start and end are closest to those of a crossing; null if none matches. */
export function matchReplayToSavedRoute(
  entries: readonly LogEntry[],
  routes: readonly UserRoute[],
): UserRoute | null {
  const start = entries[0];
  const end = entries.at(-1);
  if (!start || !end || entries.length < 2) return null;
  const candidates = routes.flatMap((route) => {
    const from = route.waypoints[0];
    const to = route.waypoints.at(-1);
    if (!from || !to || route.waypoints.length < 2) return [];
    const startNm = haversineNm(start.lat, start.lng, from.lat, from.lng);
    const endNm = haversineNm(end.lat, end.lng, to.lat, to.lng);
    return Math.max(startNm, endNm) < SAME_PORT_NM ? [{ route, sumNm: startNm + endNm }] : [];
  });
  return candidates.sort((a, b) => a.sumNm - b.sumNm)[0]?.route ?? null;
}

/** Returns the course from an entry to the next one; for the last entry that of the last leg. Null if the boat lay still. */
export function courseSailed(entries: readonly LogEntry[], index: number): number | null {
  const leg = index + 1 < entries.length ? index : index - 1;
  const from = entries[leg];
  const to = entries[leg + 1];
  if (!from || !to || (from.lat === to.lat && from.lng === to.lng)) return null;
  return initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
}

/** Returns the velocity made good towards a waypoint, in knots; negative away from it. */
export function vmgToWaypoint({ lat, lng, speedKts, heading }: LogEntry, to: LatLng): number | null {
  if (speedKts === null || heading === null) return null;
  const angle = initialBearingDeg(lat, lng, to.lat, to.lng) - heading;
  return Math.round(10 * speedKts * Math.cos(angle * RAD)) / 10;
}

/** Returns the distance from the nearest leg, in miles; positive on its left. */
export function signedCrossTrackNm(position: LatLng, path: readonly LatLng[]): number {
  const distancesNm = path.slice(1).map((to, i) => offLegNm(position, path[i] as LatLng, to));
  return distancesNm.reduce(
    (nearest, off) => (Math.abs(off) < Math.abs(nearest) ? off : nearest),
    distancesNm[0] ?? 0,
  );
}

/** Returns at least `minCount` evenly spaced speeds for a small curve, or all of a shorter log. Null where none was logged. */
export function sampleReplaySpeeds(entries: readonly LogEntry[], minCount = 80): (number | null)[] {
  const step = Math.max(1, Math.floor(entries.length / minCount));
  return entries.filter((_, i) => i % step === 0).map(({ speedKts }) => speedKts);
}

/**
 * Returns a line parallel to a path, on its left for `side` -1 and on its right for 1. At the date line its longitudes
 * continue beyond 180°, so that it can be drawn.
 */
export function offsetPolyline(path: readonly LatLng[], distanceNm: number, side: -1 | 1): LatLng[] {
  if (path.length < 2) return [];
  const line = chartLine(path);
  const parallelPoints = line.map(({ lat, lng }, i) => {
    const leg = Math.min(i, line.length - 2);
    const from = line[leg] as LatLng;
    const to = line[leg + 1] as LatLng;
    const east = longitudeDifference(from.lng, to.lng) * Math.cos(lat * RAD);
    const course = directionOf(east, to.lat - from.lat);
    const [parallelLat, parallelLng] = destinationPointNm(lat, lng, course + side * 90, distanceNm);
    return { lat: parallelLat, lng: parallelLng };
  });
  return unwrapPath(parallelPoints);
}
