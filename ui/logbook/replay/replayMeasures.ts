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

/** How a crossing had gone up to one of its entries. Null where nothing was logged. */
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

/** Mean and maximum of what has been added so far; values that nobody logged are left out. */
function running() {
  let [sum, count, max] = [0, 0, Number.NEGATIVE_INFINITY];
  return (value: number | null) => {
    if (value !== null) {
      sum += value;
      count++;
      max = Math.max(max, value);
    }
    return count > 0 ? { mean: sum / count, max } : { mean: null, max: null };
  };
}

/** For each entry, worked out once: a replay shows them up to 32 times a second. */
export function computeReplayStats(entries: readonly LogEntry[]): readonly ReplayStats[] {
  const [first, last] = [entries[0], entries.at(-1)];
  if (!first || !last) return [];
  const travelled: number[] = [];
  for (const [i, { lat, lng }] of entries.entries()) {
    const before = entries[i - 1];
    travelled.push(before ? (travelled[i - 1] ?? 0) + haversineNm(before.lat, before.lng, lat, lng) : 0);
  }
  const totalDistanceNm = travelled.at(-1) ?? 0;
  const [begin, end] = [Date.parse(first.timestamp), Date.parse(last.timestamp)];
  const [speeds, winds] = [running(), running()];
  return entries.map(({ speedKts, windSpeed, timestamp }, i) => {
    const [speed, wind, distance] = [speeds(speedKts), winds(windSpeed), travelled[i] ?? 0];
    return {
      avgSpeedKts: speed.mean,
      maxSpeedKts: speed.max,
      avgWindKts: wind.mean,
      maxWindKts: wind.max,
      distanceTraveledNm: distance,
      totalDistanceNm,
      distanceRemainingNm: totalDistanceNm - distance,
      elapsedMs: Date.parse(timestamp) - begin,
      remainingMs: end - Date.parse(timestamp),
    };
  });
}

/** Each end of a route lies nearer than this to that of a crossing which followed it. */
const SAME_PORT_NM = 5;

/** The route that the crossing followed, from its start to its end; null when there is none. */
export function matchReplayToSavedRoute(
  entries: readonly LogEntry[],
  routes: readonly UserRoute[],
): UserRoute | null {
  const [first, last] = [entries[0], entries.at(-1)];
  if (!first || !last || entries.length < 2) return null;
  let best: { route: UserRoute; off: number } | null = null;
  for (const route of routes) {
    const [from, to] = [route.waypoints[0], route.waypoints.at(-1)];
    if (!from || !to || route.waypoints.length < 2) continue;
    const offs = [
      haversineNm(first.lat, first.lng, from.lat, from.lng),
      haversineNm(last.lat, last.lng, to.lat, to.lng),
    ] as const;
    const off = offs[0] + offs[1];
    if (Math.max(...offs) < SAME_PORT_NM && (!best || off < best.off)) best = { route, off };
  }
  return best?.route ?? null;
}

/** The course from an entry to the next one, at the end of the crossing to it; null while the boat lay still. */
export function courseSailed(entries: readonly LogEntry[], index: number): number | null {
  const leg = index + 1 < entries.length ? index : index - 1;
  const [from, to] = [entries[leg], entries[leg + 1]];
  if (!from || !to || (from.lat === to.lat && from.lng === to.lng)) return null;
  return initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
}

/** Knots towards a waypoint; below 0 the boat heads away from it. */
export function vmgToWaypoint({ lat, lng, speedKts, heading }: LogEntry, to: LatLng): number | null {
  if (speedKts === null || heading === null) return null;
  const angle = initialBearingDeg(lat, lng, to.lat, to.lng) - heading;
  return Math.round(10 * speedKts * Math.cos(angle * RAD)) / 10;
}

/** Miles off the nearest leg: above 0 to its left. */
export function signedCrossTrackNm(at: LatLng, path: readonly LatLng[]): number {
  const offs = path.slice(1).map((to, i) => offLegNm(at, path[i] as LatLng, to));
  return offs.reduce((nearest, off) => (Math.abs(off) < Math.abs(nearest) ? off : nearest), offs[0] ?? 0);
}

/** Every so many of the speeds, for a small curve. Where none was logged the boat didn't stand still. */
export function sampleReplaySpeeds(entries: readonly LogEntry[], atMost = 80): (number | null)[] {
  const step = Math.max(1, Math.floor(entries.length / atMost));
  return entries.filter((_, i) => i % step === 0).map(({ speedKts }) => speedKts);
}

/** A line beside a way: -1 to its left, 1 to its right. It may be drawn as it is, also across 180 degrees. */
export function offsetPolyline(path: readonly LatLng[], distanceNm: number, side: -1 | 1): LatLng[] {
  if (path.length < 2) return [];
  const line = chartLine(path);
  const beside = line.map(({ lat, lng }, i) => {
    const [from, to] = (i + 1 < line.length ? [line[i], line[i + 1]] : [line[i - 1], line[i]]) as [
      LatLng,
      LatLng,
    ];
    const east = longitudeDifference(from.lng, to.lng) * Math.cos(lat * RAD);
    const course = directionOf(east, to.lat - from.lat);
    const [besideLat, besideLng] = destinationPointNm(lat, lng, course + side * 90, distanceNm);
    return { lat: besideLat, lng: besideLng };
  });
  return unwrapPath(beside);
}
