import { angleBetween } from '../angles';
import { destinationPointNm, haversineNm, type LatLng, legCourseDeg, placeOnLeg } from '../sphere';
import { clearanceNm } from './clearance';
import type { KeepOut } from './keepOut';
import type { LandMask } from './landMask';
import { AT_SEA, type Berth, exactCost, legCost } from './legCost';
import { type Cost, remembered, wayCost } from './straightenedWay';

/** A way hugs land that is closer than this. */
const HUGGED_NM = 0.2;
/** So far from either end of the way, it may come close to land: that is the harbour's own. */
const HARBOUR_NM = 0.7;
/** Each such part of a leg is looked at by itself. */
const PART_NM = 0.25;

/** A hugged place has open water beside it when there is so much room at this distance on one side. Else the water is narrow. */
const ABEAM_NM = 0.5;
const OPEN_NM = 0.4;
const SIDES_DEG = [90, -90, 60, -60, 120, -120];

/** Distances from the hugged place, and angles to its open side, at which turns are tried. */
const STEPS_NM = [0.2, 0.3, 0.4, 0.55, 0.75];
const ANGLES_DEG = [0, -30, 30, -60, 60];
/** New turns join the old way so many miles before and after the hugged place, or at its old turns up to the last distance. */
const JOINTS_NM = [0.5, 1, 2];

/** Chooses the new turns. At the price of `AT_SEA`, keeping off wouldn't pay near the ends of a way. */
const OFF_HEADLANDS: Berth = { offingNm: 1, closeNm: 0.35 };
/** The least distance of new turns from land. */
const ROOM_NM = 0.3;
/** Extra cost in miles that is accepted to save a turn. */
const TURN_NM = 1.5;

// A navigator turns gently off a headland, and doesn't cross a channel and back for it.
/** No new turn is sharper than this. */
const SHARPEST_DEG = 70;
/** The new turns together change the course by at most so much more than the old ones. */
const ADDED_DEG = 60;
const MAX_DETOUR_NM = 0.4;
/** New legs aren't shorter than this. */
const SHORTEST_NM = 0.3;

const milesBetween = (from: LatLng, to: LatLng) => haversineNm(from.lat, from.lng, to.lat, to.lng);

/** The position `nm` miles along a leg, or its end. */
const placeAlong = (from: LatLng, to: LatLng, nm: number) =>
  placeOnLeg(from, to, Math.min(1, nm / (milesBetween(from, to) || 1)));

function placeOff({ lat, lng }: LatLng, bearing: number, nm: number): LatLng {
  const [toLat, toLng] = destinationPointNm(lat, lng, bearing, nm);
  return { lat: toLat, lng: toLng };
}

/** By how many degrees the course changes at each turn of a line. */
const turnsDeg = (line: readonly LatLng[]) =>
  line.slice(2).map((after, i) => {
    const [before, turn] = line.slice(i, i + 2) as [LatLng, LatLng];
    return angleBetween(legCourseDeg(turn, before) + 180, legCourseDeg(turn, after));
  });

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/** A place at which new turns can join the old way. */
interface Joint {
  place: LatLng;
  isOldTurn: boolean;
  /** The old way from the hugged place to this one, and on from here. */
  replaced: readonly LatLng[];
  rest: readonly LatLng[];
  /** Length and cost of the replaced part. */
  nm: number;
  cost: number;
}

/** The joints on a way that begins at the hugged place. */
function jointsOn(way: readonly LatLng[], costOf: Cost): Joint[] {
  const joints: Joint[] = [];
  let [nm, cost] = [0, 0];
  for (let i = 1; i < way.length && nm < (JOINTS_NM.at(-1) as number); i++) {
    const [from, to] = way.slice(i - 1, i + 1) as [LatLng, LatLng];
    const legNm = milesBetween(from, to);
    const between = JOINTS_NM.filter((far) => far > nm && far < nm + legNm - 0.1);
    for (const place of [...between.map((far) => placeAlong(from, to, far - nm)), to])
      joints.push({
        place,
        isOldTurn: place === to,
        replaced: [...way.slice(0, i), place],
        rest: way.slice(place === to ? i + 1 : i),
        nm: nm + milesBetween(from, place),
        cost: cost + costOf(from, place),
      });
    nm += legNm;
    cost += costOf(from, to);
  }
  return joints;
}

/** New turns between two joints, which replace the old way there. */
interface Detour {
  from: Joint;
  turns: readonly LatLng[];
  to: Joint;
  /** The cost of its turns, less that of the old way. */
  baseCost: number;
  /** Its length: what its legs cost at least. */
  nm: number;
}

/** The detours by these turns that aren't too long, the most promising first. */
function detoursBy(choices: readonly LatLng[][], starts: readonly Joint[], ends: readonly Joint[]): Detour[] {
  const detours = choices.flatMap((turns) => {
    const [first, last] = [turns[0], turns.at(-1)] as [LatLng, LatLng];
    const middleNm = milesBetween(first, last);
    if (first !== last && middleNm < SHORTEST_NM) return [];
    const endsNm = ends.map(({ place }) => milesBetween(last, place));
    return starts.flatMap((from) => {
      const startNm = milesBetween(from.place, first);
      if (startNm < SHORTEST_NM) return [];
      return ends.flatMap((to, i): Detour[] => {
        const endNm = endsNm[i] as number;
        const nm = startNm + middleNm + endNm;
        if (endNm < SHORTEST_NM || nm > from.nm + to.nm + MAX_DETOUR_NM) return [];
        const newTurns = turns.length + (from.isOldTurn ? 0 : 1) + (to.isOldTurn ? 0 : 1);
        return [{ from, turns, to, nm, baseCost: TURN_NM * newTurns - from.cost - to.cost }];
      });
    });
  });
  return detours.sort((a, b) => a.baseCost + a.nm - b.baseCost - b.nm);
}

function isGentle({ from, turns, to }: Detour): boolean {
  const [before, after] = [from.rest.slice(0, 1), to.rest.slice(0, 1)];
  const newDeg = turnsDeg([...before, from.place, ...turns, to.place, ...after]);
  const old = [...before, ...from.replaced.toReversed(), ...to.replaced.slice(1), ...after];
  return Math.max(...newDeg) <= SHARPEST_DEG && sum(newDeg) <= sum(turnsDeg(old)) + ADDED_DEG;
}

/**
 * Moves or adds turns where a finished way hugs a headland that has open water beside it. The rest of the way stays as it is, and so does
 * all of it in narrow water.
 */
export function keptOffHeadlands(
  way: readonly LatLng[],
  mask: LandMask,
  areas: readonly KeepOut[],
): LatLng[] {
  const [start, goal] = [way[0], way.at(-1)] as [LatLng, LatLng];
  const cost = exactCost(legCost(mask, areas, OFF_HEADLANDS));
  const offNm = (from: LatLng, to: LatLng, reachNm: number) =>
    clearanceNm(mask, from.lat, from.lng, to.lat, to.lng, reachNm);

  /** The bearing of open water beside a place. */
  const openSide = (place: LatLng, course: number) =>
    SIDES_DEG.map((side) => course + side).find((bearing) => {
      const abeam = placeOff(place, bearing, ABEAM_NM);
      return offNm(abeam, abeam, OPEN_NM) >= OPEN_NM && offNm(place, abeam, OPEN_NM) > 0;
    });

  /** The part of a leg that is beyond the harbours' own waters. Null when there is none. */
  function partAtSea(from: LatLng, to: LatLng): [LatLng, LatLng] | null {
    const [first, last] = [from, to].map((place) =>
      Math.max(0, HARBOUR_NM - Math.min(milesBetween(start, place), milesBetween(goal, place))),
    ) as [number, number];
    if (first + last >= milesBetween(from, to)) return null;
    return [placeAlong(from, to, first), placeAlong(to, from, last)];
  }

  /** The places where a leg hugs land that has open water beside it. */
  function huggedPlaces(from: LatLng, to: LatLng): { place: LatLng; side: number }[] {
    const leg = partAtSea(from, to);
    if (!leg || offNm(...leg, HUGGED_NM) >= HUGGED_NM) return [];
    const parts = Math.ceil(milesBetween(...leg) / PART_NM);
    return Array.from({ length: parts }, (_, i) => i).flatMap((i) => {
      let [west, east] = [placeOnLeg(...leg, i / parts), placeOnLeg(...leg, (i + 1) / parts)];
      if (offNm(west, east, HUGGED_NM) >= HUGGED_NM) return [];
      while (milesBetween(west, east) > 0.05) {
        const middle = placeOnLeg(west, east, 0.5);
        if (offNm(west, middle, HUGGED_NM) <= offNm(middle, east, HUGGED_NM)) east = middle;
        else west = middle;
      }
      const place = placeOnLeg(west, east, 0.5);
      const side = openSide(place, legCourseDeg(from, to));
      return side === undefined ? [] : [{ place, side }];
    });
  }

  /** The way with turns off a hugged place, which lies between two parts of it. Null when there is no room. */
  function ledOff(
    before: readonly LatLng[],
    hugged: LatLng,
    side: number,
    after: readonly LatLng[],
  ): LatLng[] | null {
    const choices = STEPS_NM.flatMap((nm) => {
      const places = ANGLES_DEG.map((angle) => placeOff(hugged, side + angle, nm)).filter(
        (place) => offNm(place, place, ROOM_NM) >= ROOM_NM,
      );
      return places.flatMap((first) => places.map((last) => (first === last ? [first] : [first, last])));
    });
    const starts = jointsOn([hugged, ...before.toReversed()], cost);
    const ends = jointsOn([hugged, ...after], cost);
    const leastNm = Math.min(AT_SEA.closeNm, offNm(hugged, hugged, HUGGED_NM));
    const newCost = remembered((from, to) =>
      offNm(from, to, leastNm) < leastNm ? Number.POSITIVE_INFINITY : cost(from, to),
    );
    let best: Detour | null = null;
    let lowestCost = 0;
    for (const detour of detoursBy(choices, starts, ends)) {
      const { from, turns, to, baseCost, nm } = detour;
      if (baseCost + nm >= lowestCost) break;
      if (!isGentle(detour)) continue;
      const detourCost = baseCost + wayCost([from.place, ...turns, to.place], newCost);
      if (detourCost < lowestCost) [best, lowestCost] = [detour, detourCost];
    }
    if (!best) return null;
    const { from, turns, to } = best;
    return [...from.rest.toReversed(), from.place, ...turns, to.place, ...to.rest];
  }

  let points = [...way];
  // The second round leads the new legs off what they hug.
  for (let round = 0; round < 2; round++)
    for (let i = 1; i < points.length; i++)
      for (const { place, side } of huggedPlaces(points[i - 1] as LatLng, points[i] as LatLng)) {
        const line = ledOff(points.slice(0, i), place, side, points.slice(i));
        if (!line) continue;
        points = line;
        break;
      }
  return points;
}
