import { RAD } from '../angles';
import { type LatLng, longitudeDifference, placeOnLeg, unwrapLongitude, unwrapPath } from '../sphere';

/** Corners of an area that no leg may touch; two corners make a line. Create it with `keepOut`. */
export type KeepOut = readonly LatLng[];

/** Prepares the corners: their longitudes continue beyond 180° when the area crosses it. */
export const keepOut = (corners: readonly LatLng[]): KeepOut => unwrapPath(corners);

/** Cross product: positive when a point lies to the left of a line, negative to the right, 0 on it. */
const side = (a: LatLng, b: LatLng, { lat, lng }: LatLng) =>
  (b.lng - a.lng) * (lat - a.lat) - (b.lat - a.lat) * (lng - a.lng);

function linesTouch(a: LatLng, b: LatLng, p: LatLng, q: LatLng): boolean {
  const apart = (axis: 'lat' | 'lng') =>
    Math.max(a[axis], b[axis]) < Math.min(p[axis], q[axis]) ||
    Math.max(p[axis], q[axis]) < Math.min(a[axis], b[axis]);
  if (apart('lat') || apart('lng')) return false;
  return side(a, b, p) * side(a, b, q) <= 0 && side(p, q, a) * side(p, q, b) <= 0;
}

/** Whether a leg, linear in latitude and longitude, enters an area, starts in it or touches its edge. */
export function legTouches(area: KeepOut, from: LatLng, to: LatLng): boolean {
  let p = area.at(-1);
  if (!p) return false;
  const eastwards = longitudeDifference(from.lng, to.lng);
  const middle = unwrapLongitude(from.lng + eastwards / 2, p.lng);
  const a = { lat: from.lat, lng: middle - eastwards / 2 };
  const b = { lat: to.lat, lng: middle + eastwards / 2 };
  /** How often the outline runs around the start: one that overlaps itself has no hole there. */
  let depth = 0;
  for (const q of area) {
    if (linesTouch(a, b, p, q)) return true;
    const crossing = p.lng + ((q.lng - p.lng) * (a.lat - p.lat)) / (q.lat - p.lat);
    if (p.lat > a.lat !== q.lat > a.lat && a.lng < crossing) depth += q.lat > p.lat ? 1 : -1;
    p = q;
  }
  return depth !== 0;
}

/** Where a leg that touches an area first does, as a fraction of its length. */
function firstTouch(area: KeepOut, from: LatLng, to: LatLng): number {
  let [clear, touching] = [0, 1];
  for (let i = 0; i < 20; i++) {
    const middle = (clear + touching) / 2;
    if (legTouches(area, from, placeOnLeg(from, to, middle))) touching = middle;
    else clear = middle;
  }
  return touching;
}

/** From where to where a leg touches an area, as fractions of its length; null if it doesn't. */
export const touchedStretch = (area: KeepOut, from: LatLng, to: LatLng) =>
  legTouches(area, from, to)
    ? { from: firstTouch(area, from, to), to: 1 - firstTouch(area, to, from) }
    : null;

/** Returns a function that finds those of the given areas that a way touches, in the way's order. */
export function areaFinder<Item extends { outline: readonly LatLng[] }>(items: readonly Item[]) {
  const areas = items.map((item) => {
    const lats = item.outline.map(({ lat }) => lat);
    return { item, area: keepOut(item.outline), south: Math.min(...lats), north: Math.max(...lats) };
  });
  return (way: readonly LatLng[]): Item[] => {
    const touched = way.slice(1).flatMap((to, i) => {
      const from = way[i] as LatLng;
      const [south, north] = [Math.min(from.lat, to.lat), Math.max(from.lat, to.lat)];
      const near = areas.filter((area) => area.south <= north && area.north >= south);
      return near.filter(({ area }) => legTouches(area, from, to)).map(({ item }) => item);
    });
    return [...new Set(touched)];
  };
}

/** Distance at which a route passes an area's corners. */
const CLEAR_NM = 0.25;

/** Positions just outside an area's convex corners, where a route round it may turn. */
export function placesRound(area: KeepOut): LatLng[] {
  return area.flatMap((corner, i) => {
    const neighbours = [area.at(i - 1), area[(i + 1) % area.length]] as LatLng[];
    const shrink = Math.cos(corner.lat * RAD);
    let [north, east] = [0, 0];
    for (const { lat, lng } of neighbours) {
      const [dy, dx] = [corner.lat - lat, (corner.lng - lng) * shrink];
      const length = Math.hypot(dx, dy) || 1;
      north += dy / length;
      east += dx / length;
    }
    const outward = Math.hypot(north, east);
    if (outward < 1e-6) return [];
    const step = CLEAR_NM / 60 / outward;
    const place = { lat: corner.lat + north * step, lng: corner.lng + (east * step) / shrink };
    return legTouches(area, place, place) ? [] : [place];
  });
}
