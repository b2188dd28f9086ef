import { destinationPointNm, haversineNm, type LatLng, legCourseDeg, placeOnLeg } from '../sphere';
import { clearanceNm } from './clearance';
import { type KeepOut, legTouches } from './keepOut';
import type { LandMask } from './landMask';
import { AT_SEA } from './legCost';

/** A way hugs land that is closer than this. Its new legs never do, except near their ends. */
const HUGGED_NM = 0.15;
/** The distance from land of new turns, and of new legs where there is room. */
const ROOM_NM = 0.3;
/** The room for the new legs before and after a turn, from best to least: often one of them leads through a harbour's entrance. */
const ROOMS_NM = [
  [ROOM_NM, ROOM_NM],
  [HUGGED_NM, ROOM_NM],
  [ROOM_NM, HUGGED_NM],
  [HUGGED_NM, HUGGED_NM],
] as const;
/** So far from its other end, a new leg may come as close to land as the old one did. */
const END_NM = 0.3;
/** A new turn connects to the old leg so far before or after the hugged place, where it can't connect to the leg's end. */
const BESIDE_NM = 0.4;

/** The legs to and from a new turn are at most so much longer than the old ones: on a short hop the harbour's own shores are close. */
const MAX_DETOUR_FACTOR = 1.15;

/** Distances from the hugged place, and angles to the course, at which a turn is tried. */
const STEPS_NM = [0.1, 0.15, 0.2, 0.25, 0.3, 0.4, 0.5, 0.75];
const SIDES_DEG = [90, -90, 60, -60, 120, -120];

const milesBetween = (from: LatLng, to: LatLng) => haversineNm(from.lat, from.lng, to.lat, to.lng);

/** The position `nm` miles along a leg, or its end. */
const placeAlong = (from: LatLng, to: LatLng, nm: number) =>
  placeOnLeg(from, to, Math.min(1, nm / (milesBetween(from, to) || 1)));

/**
 * Moves or adds turns where a finished way hugs a headland that has open water beside it. The rest of the way stays as it is, so it comes
 * no closer to land in narrow water.
 */
export function keptOffHeadlands(
  way: readonly LatLng[],
  mask: LandMask,
  areas: readonly KeepOut[],
): LatLng[] {
  const offNm = (from: LatLng, to = from) => clearanceNm(mask, from.lat, from.lng, to.lat, to.lng, ROOM_NM);

  /** The place closest to land on each two miles of a leg, if it is hugged there. The ends of the leg are left out. */
  function huggedPlaces(from: LatLng, to: LatLng): LatLng[] {
    const nm = milesBetween(from, to);
    if (nm <= 2 * END_NM) return [];
    const [first, last] = [placeAlong(from, to, END_NM), placeAlong(to, from, END_NM)];
    if (offNm(first, last) >= HUGGED_NM) return [];
    const parts = Math.ceil(nm / 2);
    return Array.from({ length: parts }, (_, i) => i).flatMap((i) => {
      let [west, east] = [placeOnLeg(first, last, i / parts), placeOnLeg(first, last, (i + 1) / parts)];
      if (offNm(west, east) >= HUGGED_NM) return [];
      while (milesBetween(west, east) > 0.05) {
        const middle = placeOnLeg(west, east, 0.5);
        if (offNm(west, middle) <= offNm(middle, east)) east = middle;
        else west = middle;
      }
      return [west];
    });
  }

  /** Whether a new leg has room, and comes no closer to land near its old end than the leg that led from there to `old`. */
  const isClear = (end: LatLng, turn: LatLng, old: LatLng, roomNm: number) => {
    const nearEnd = placeAlong(end, turn, END_NM);
    return (
      offNm(nearEnd, turn) >= roomNm &&
      offNm(end, nearEnd) >= Math.min(AT_SEA.closeNm, offNm(end, placeAlong(end, old, END_NM))) &&
      !areas.some((area) => legTouches(area, end, turn))
    );
  };

  /** The turns that replace a hugged place between two positions. Null when there is no room. */
  function turnsOff(from: LatLng, hugged: LatLng, to: LatLng): LatLng[] | null {
    const course = legCourseDeg(from, to);
    const lengthNm = (turn: LatLng) => milesBetween(from, turn) + milesBetween(turn, to);
    const turns = STEPS_NM.flatMap((step) =>
      SIDES_DEG.map((side) => {
        const [lat, lng] = destinationPointNm(hugged.lat, hugged.lng, course + side, step);
        return { lat, lng };
      }),
    )
      .filter((turn) => lengthNm(turn) <= MAX_DETOUR_FACTOR * lengthNm(hugged) && offNm(turn) >= ROOM_NM)
      .sort((a, b) => lengthNm(a) - lengthNm(b));
    const [before, after] = [placeAlong(hugged, from, BESIDE_NM), placeAlong(hugged, to, BESIDE_NM)];
    const ends = [
      [from, to],
      [from, after],
      [before, to],
      [before, after],
    ] as const;
    for (const rooms of ROOMS_NM)
      for (const [first, last] of ends) {
        const turn = turns.find(
          (place) => isClear(first, place, hugged, rooms[0]) && isClear(last, place, hugged, rooms[1]),
        );
        if (turn) return [first, turn, last].filter((place) => place !== from && place !== to);
      }
    return null;
  }

  const points = [...way];
  for (let i = 1; i < points.length; i++) {
    const [from, turn, next] = points.slice(i - 1, i + 2) as [LatLng, LatLng, LatLng | undefined];
    if (next && [from, next].some((end) => offNm(turn, placeAlong(turn, end, END_NM)) < HUGGED_NM))
      points.splice(i, 1, ...(turnsOff(from, turn, next) ?? [turn]));
    const to = points[i] as LatLng;
    for (const hugged of huggedPlaces(from, to)) {
      const turns = turnsOff(from, hugged, to);
      if (!turns) continue;
      points.splice(i, 0, ...turns);
      break;
    }
  }
  // A new turn can make its neighbour idle. An old one that lies well off land may keep the way off something else.
  for (let i = points.length - 2; i > 0; i--) {
    const [from, turn, to] = points.slice(i - 1, i + 2) as [LatLng, LatLng, LatLng];
    const isOld = [from, turn, to].every((place) => way.includes(place));
    if (isOld || (way.includes(turn) && offNm(turn) >= ROOM_NM)) continue;
    const middle = placeOnLeg(from, to, 0.5);
    if ([from, to].every((end) => isClear(end, middle, turn, HUGGED_NM))) points.splice(i, 1);
  }
  return points;
}
