import {
  type Box,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  unwrapLongitude,
} from '../../../common/sphere';
import { angleDiff } from '../polar/breakpoints';

/** Whether the boat can't sail straight from one place to another, for instance because of land. */
export type IsBlocked = (lat1: number, lng1: number, lat2: number, lng2: number) => boolean;

/** Distance from a point to the great circle through `a` and `b`, which extends beyond them. */
export function perpendicularDistanceNm(
  pLat: number,
  pLng: number,
  aLat: number,
  aLng: number,
  bLat: number,
  bLng: number,
): number {
  const base = haversineNm(aLat, aLng, bLat, bLng);
  const toA = haversineNm(aLat, aLng, pLat, pLng);
  if (base < 0.01) return toA;
  const toB = haversineNm(bLat, bLng, pLat, pLng);
  const half = (base + toA + toB) / 2; // Heron's formula: twice the triangle's area, divided by its base
  return (2 * Math.sqrt(Math.max(0, half * (half - base) * (half - toA) * (half - toB)))) / base;
}

/** Douglas–Peucker simplification that keeps a point where the straight line without it would be blocked. */
export function simplifyRoute<T extends LatLng>(
  points: readonly T[],
  toleranceNm: number,
  isBlocked: IsBlocked,
): T[] {
  const kept = new Set([0, points.length - 1]);
  const spans: [number, number][] = [[0, points.length - 1]];
  for (let span = spans.pop(); span; span = spans.pop()) {
    const [first, last] = span;
    if (last - first < 2) continue;
    const [a, b] = [points[first] as T, points[last] as T];
    let farthest = first + 1;
    let maxDistanceNm = 0;
    for (let i = first + 1; i < last; i++) {
      const { lat, lng } = points[i] as T;
      const distanceNm = perpendicularDistanceNm(lat, lng, a.lat, a.lng, b.lat, b.lng);
      if (distanceNm > maxDistanceNm) {
        farthest = i;
        maxDistanceNm = distanceNm;
      }
    }
    if (maxDistanceNm <= toleranceNm && !isBlocked(a.lat, a.lng, b.lat, b.lng)) continue;
    kept.add(farthest);
    spans.push([first, farthest], [farthest, last]);
  }
  return points.filter((_, i) => kept.has(i));
}

/** Removes points at which the course hardly changes, unless the leg without them would be blocked. */
export function filterSmallTurns<T extends LatLng>(
  points: readonly T[],
  minTurnDeg: number,
  isBlocked: IsBlocked,
): T[] {
  const kept = points.slice(0, 1);
  for (let i = 1; i < points.length - 1; i++) {
    const [before, current, next] = [kept.at(-1), points[i], points[i + 1]] as [T, T, T];
    const turn = angleDiff(
      initialBearingDeg(before.lat, before.lng, current.lat, current.lng),
      initialBearingDeg(current.lat, current.lng, next.lat, next.lng),
    );
    if (turn >= minTurnDeg || isBlocked(before.lat, before.lng, next.lat, next.lng)) kept.push(current);
  }
  return points.length > 1 ? [...kept, points.at(-1) as T] : kept;
}

const TOLERANCE_NM = 3;
const SMALL_TURN_DEG = 12;

interface TimedPosition extends LatLng {
  time: number;
}

/**
 * Simplifies a track to the course that a helmsman would steer: close to the track, and clear of land and zones. Each
 * piece between two fixed points is simplified separately: if the whole track were simplified and the fixed points
 * inserted afterwards, the route could cross land.
 */
export function straightened<T extends TimedPosition>(
  track: readonly T[],
  fixedPoints: readonly T[],
  isBlocked: IsBlocked,
): T[] {
  const ends = [...fixedPoints.map((place) => track.indexOf(place)), track.length - 1];
  return ends.flatMap((until, i) => {
    const piece = straightenedPiece(track.slice(ends[i - 1] ?? 0, until + 1), isBlocked);
    return i === 0 ? piece : piece.slice(1);
  });
}

/**
 * Simplifies a piece of a track. A point stays if the route without it would leave the track by more than the
 * tolerance.
 */
function straightenedPiece<T extends TimedPosition>(track: readonly T[], isBlocked: IsBlocked): T[] {
  const strays = (from: T | undefined, to: T | undefined) =>
    from !== undefined &&
    to !== undefined &&
    track.some(
      ({ lat, lng, time }) =>
        time > from.time &&
        time < to.time &&
        perpendicularDistanceNm(lat, lng, from.lat, from.lng, to.lat, to.lng) > TOLERANCE_NM,
    );
  const pointAt = (lat: number, lng: number) => track.find((place) => place.lat === lat && place.lng === lng);
  return filterSmallTurns(
    simplifyRoute(track, TOLERANCE_NM, isBlocked),
    SMALL_TURN_DEG,
    (lat1, lng1, lat2, lng2) =>
      isBlocked(lat1, lng1, lat2, lng2) || strays(pointAt(lat1, lng1), pointAt(lat2, lng2)),
  );
}

interface Strait extends Box {
  name: string;
}

const strait = (name: string, south: number, north: number, west: number, east: number): Strait => ({
  name,
  south,
  north,
  west,
  east,
});

/** Narrow passages that are named in a route's description. */
const STRAITS: readonly Strait[] = [
  strait('Gibraltar', 35.8, 36.2, -5.7, -5.1),
  strait('Messina', 38, 38.4, 15.5, 15.7),
  strait('Bonifacio', 41.1, 41.35, 9, 9.4),
  strait('Dover', 50.9, 51.1, 1.2, 1.8),
  strait('Malacca', 1, 4, 100, 104),
  strait('Hormuz', 26, 26.7, 56.1, 56.6),
  strait('Bab el-Mandeb', 12.3, 12.7, 43.2, 43.6),
  strait('Bosphorus', 40.95, 41.25, 28.95, 29.15),
  strait('Corinth Canal', 37.9, 37.95, 22.9, 23.1),
];

/** Names of the straits in the box that encloses the ends of a passage, with a margin of a degree. */
export function straitsNear(start: LatLng, end: LatLng): string[] {
  const endLng = unwrapLongitude(end.lng, start.lng);
  const [south, north] = [Math.min(start.lat, end.lat) - 1, Math.max(start.lat, end.lat) + 1];
  const [west, east] = [Math.min(start.lng, endLng) - 1, Math.max(start.lng, endLng) + 1];
  return STRAITS.filter((s) => s.south <= north && s.north >= south && s.west <= east && s.east >= west).map(
    ({ name }) => name,
  );
}
