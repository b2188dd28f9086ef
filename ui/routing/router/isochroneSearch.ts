import { directionOf } from '../../../common/compass';
import { haversineNm, initialBearingDeg, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import type { SafetyLimits } from '../isochroneConfig';
import { type Conditions, conditionsIn, isTooRough, type Motion, type SailingBoat } from './sailing';

const RAD = Math.PI / 180;
/** Several times faster than `Math.hypot`, in the innermost loop. */
const lengthOf = (x: number, y: number) => Math.sqrt(x * x + y * y);
/** Miles in a degree of latitude. */
const DEGREE_NM = 3440.065 * RAD;

/** A corner of a way by water, and how it goes on to the goal. */
export interface Corner extends LatLng {
  /** Null at the goal. */
  next: Corner | null;
  /** Along the way from here to the goal. */
  restNm: number;
  id: number;
}

/** What the boat did on the way into a place. */
export interface Leg {
  hours: number;
  /** Over the ground. */
  distanceNm: number;
  speed: number;
  twa: number;
  motoring: boolean;
  headingDeg: number;
  /** Corners that were turned on the way, and at which part of the time. */
  turns: readonly { lat: number; lng: number; part: number }[];
}

/** A place that the boat can reach by a time. */
export interface Reached extends LatLng {
  time: number;
  parent: Reached | null;
  leg: Leg;
  sailedNm: number;
  /** The weather in which the next step is sailed. */
  at: Conditions;
  /** Weighted hours since the departure. */
  cost: number;
  /** Where the boat goes next to get to the goal. */
  corner: Corner;
  /** On the way itself, which leads through every narrow passage. */
  onWay: boolean;
  toCornerNm: number;
  toCornerDeg: number;
  toGoalNm: number;
  /** The side that the wind comes over: 1 starboard, -1 port. */
  tack: number;
}

export interface SearchTask {
  start: LatLng;
  /** The first corner of each way to try. */
  firstCorners: readonly Corner[];
  goal: LatLng;
  departure: number;
  stepHours: number;
  maxSteps: number;
  headings: number;
  /** How close together places of a front may lie. */
  cellNm: number;
  boat: SailingBoat;
  /** Over the ground, with the strongest current. */
  fastestKn: number;
  grid: WeatherGrid;
  limits: SafetyLimits;
  /** Land, and zones that the sailor has forbidden. */
  isBlocked(lat1: number, lng1: number, lat2: number, lng2: number): boolean;
  /** Routes that cost more are of no interest. */
  mostCost: number;
  /** Called after each step. False ends the search. */
  onStep(step: number, front: readonly Reached[]): Promise<boolean> | boolean;
}

export interface SearchEnd {
  arrival: Reached | null;
  /** Without an arrival, the place from which the least is left. */
  nearest: Reached;
  /** Whether the search ended with the forecast. */
  outOfWeather: boolean;
}

/** Changing tack costs a minute and a half. */
const TACK_HOURS = 0.025;
/** A place that others reached so many steps earlier is not worth going to. */
const LATE_STEPS = 0.25;
/** Cells get smaller towards both ends, to a share of the distance from them, but never below a share of a step's way. */
const SPREAD = 0.15;
const SMALLEST_CELL = 0.45;

const NO_LEG: Leg = { hours: 0, distanceNm: 0, speed: 0, twa: 0, motoring: false, headingDeg: 0, turns: [] };

/** The earliest anybody has been in a cell. */
interface Pioneer extends LatLng {
  cost: number;
  counts: number;
  at: Conditions;
}

/** A piece of the sea, of which each front keeps the best place. */
interface Cell {
  best: Reached | null;
  rank: number;
  pioneer: Pioneer | null;
}

/**
 * Grows fronts of places that the boat can reach, one for each step. The water is divided into cells; of the places of
 * a front in one cell the one from which the goal is soonest reached is kept. So a front spreads as wide as the sea,
 * round islands and bad weather. Along the ways by water places are kept in any case: they lead through what is too
 * narrow for the cells.
 */
export async function searchIsochrones(task: SearchTask): Promise<SearchEnd> {
  const { start, goal, boat, grid, limits, stepHours, fastestKn, isBlocked } = task;
  const stepMs = stepHours * HOUR_MS;
  const conditionsAt = conditionsIn(grid);
  const endMs = grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY;
  const motion: Motion = { speed: 0, northKn: 0, eastKn: 0, twa: 0, motoring: false };
  const fan = Array.from({ length: task.headings }, (_, i) => (i * 360) / task.headings);
  const startCos = Math.cos(start.lat * RAD);
  const goalCos = Math.cos(goal.lat * RAD);
  const goalLng = unwrapLongitude(goal.lng, start.lng);
  const smallest = boat.fastest * stepHours * SMALLEST_CELL;
  const cells = new Map<number, Cell>();

  const cellAt = (lat: number, lng: number, corner: Corner, onWay: boolean): Cell => {
    const fromStart = lengthOf((lat - start.lat) * 60, (lng - start.lng) * 60 * startCos);
    const fromGoal = lengthOf((lat - goal.lat) * 60, (lng - goalLng) * 60 * goalCos);
    const room = Math.min(fromStart, fromGoal) * SPREAD;
    let size = task.cellNm;
    let level = 0;
    while (size / 2 >= room && size / 2 >= smallest) {
      size /= 2;
      level++;
    }
    const row = Math.floor((lat * 60) / size);
    const column = Math.floor((lng * 60 * Math.cos((((row + 0.5) * size) / 60) * RAD)) / size);
    const kind = (corner.id * 2 + (onWay ? 1 : 0)) * 8 + level;
    const key = (kind * 65_536 + row + 32_768) * 131_072 + column + 65_536;
    const known = cells.get(key);
    if (known) return known;
    const cell = { best: null, rank: Number.POSITIVE_INFINITY, pioneer: null };
    cells.set(key, cell);
    return cell;
  };

  const placed = (place: Omit<Reached, 'toCornerNm' | 'toCornerDeg' | 'toGoalNm' | 'at'>): Reached => {
    const { lat, lng } = place;
    let { corner } = place;
    while (!place.onWay && corner.next && !isBlocked(lat, lng, corner.next.lat, corner.next.lng))
      corner = corner.next;
    return {
      ...place,
      corner,
      at: conditionsAt(lat, lng, place.time + stepMs / 2),
      toCornerNm: haversineNm(lat, lng, corner.lat, corner.lng),
      toCornerDeg: initialBearingDeg(lat, lng, corner.lat, corner.lng),
      toGoalNm: corner.next ? haversineNm(lat, lng, goal.lat, goal.lng) : 0,
    };
  };
  const atLeastNm = (place: Reached) => (place.corner.next ? place.toGoalNm : place.toCornerNm);
  const leftNm = (place: Reached) => place.toCornerNm + place.corner.restNm;

  let front: Reached[] = task.firstCorners.map((corner) =>
    placed({
      lat: start.lat,
      lng: start.lng,
      time: task.departure,
      parent: null,
      leg: NO_LEG,
      sailedNm: 0,
      cost: 0,
      corner,
      onWay: true,
      tack: 0,
    }),
  );
  let nearest = front[0] as Reached;
  let arrival: Reached | null = null;
  let outOfWeather = false;
  front = front.filter(({ at }) => !isTooRough(at, limits));

  /** Over the ground along a course. */
  const speedAlong = (course: number) =>
    motion.northKn * Math.cos(course * RAD) + motion.eastKn * Math.sin(course * RAD);

  /** Along the way and round its corners, for one step at most; null when the current is too strong. */
  const alongWay = (from: Reached): { place: Reached; isThere: boolean } | null => {
    let { lat, lng, corner } = from as LatLng & { corner: Corner };
    let [left, cost, distanceNm] = [stepHours, from.cost, 0];
    const turns: { lat: number; lng: number; part: number }[] = [];
    let first: Pick<Leg, 'speed' | 'twa' | 'motoring' | 'headingDeg'> | null = null;
    let isThere = false;
    while (left > 0 && !isThere) {
      const nm = haversineNm(lat, lng, corner.lat, corner.lng);
      const course = initialBearingDeg(lat, lng, corner.lat, corner.lng);
      // Within the step a boat may beat up to the corner; beyond, the front finds the tacks.
      boat.follow(motion, course, from.at);
      const reaches = speedAlong(course) * left >= nm;
      if (!reaches) boat.steer(motion, course, from.at);
      const speed = speedAlong(course);
      if (speed <= 0) return null;
      const hours = reaches ? nm / speed : left;
      const part = reaches ? 1 : (speed * hours) / nm;
      first ??= { speed: motion.speed, twa: motion.twa, motoring: motion.motoring, headingDeg: course };
      cost += hours * boat.hourCounts(from.at, motion.motoring);
      distanceNm += nm * part;
      left -= hours;
      lat += (corner.lat - lat) * part;
      lng += (unwrapLongitude(corner.lng, lng) - lng) * part;
      if (!reaches) break;
      isThere = corner.next === null;
      if (corner.next) {
        turns.push({ lat, lng, part: stepHours - left });
        corner = corner.next;
      }
    }
    const hours = stepHours - left;
    for (const turn of turns) turn.part /= hours;
    const leg = { ...(first ?? NO_LEG), hours, distanceNm, turns };
    const place = placed({
      lat,
      lng,
      time: from.time + hours * HOUR_MS,
      parent: from,
      leg,
      sailedNm: from.sailedNm + distanceNm,
      cost,
      corner,
      onWay: true,
      tack: from.tack,
    });
    return { place, isThere };
  };

  for (let step = 1; step <= task.maxSteps && front.length > 0; step++) {
    const now = task.departure + step * stepMs;
    const most = () => Math.min(task.mostCost, arrival?.cost ?? Number.POSITIVE_INFINITY);
    const taken: Cell[] = [];
    const take = (cell: Cell, rank: number, place: Reached) => {
      if (!cell.best) taken.push(cell);
      cell.best = place;
      cell.rank = rank;
    };
    const held = new Set<Reached>();

    for (const from of front) {
      if (from.time >= endMs) {
        outOfWeather = true;
        continue;
      }
      const { at, corner, lat: lat1, lng: lng1 } = from;
      const cos = Math.cos(lat1 * RAD);

      // The last miles, and the way through narrow waters.
      if (from.onWay || from.toCornerNm < 3 * boat.fastest * stepHours) {
        const isClear = from.onWay || !isBlocked(lat1, lng1, corner.lat, corner.lng);
        const next = isClear ? alongWay(from) : null;
        if (next?.isThere) {
          if (isTooRough(next.place.at, limits)) held.add(from);
          else if (next.place.cost < most()) arrival = next.place;
        } else if (next && (from.onWay || next.place.leg.turns.length > 0)) {
          const { place } = next;
          const cell = cellAt(place.lat, place.lng, place.corner, true);
          const rank = place.cost + place.toCornerNm / 6;
          if (isTooRough(place.at, limits)) held.add(from);
          else if (rank < cell.rank) take(cell, rank, place);
        }
      }

      const { upwind, downwind } = boat.bestAngles(at.wind.speed);
      const wind = at.wind.direction;
      const headings = [wind + upwind, wind - upwind, wind + downwind, wind - downwind, from.toCornerDeg];
      if (from.parent) headings.push(from.leg.headingDeg);
      const [toCornerX, toCornerY] = [
        from.toCornerNm * Math.sin(from.toCornerDeg * RAD),
        from.toCornerNm * Math.cos(from.toCornerDeg * RAD),
      ];
      const atLeast = atLeastNm(from);
      const limit = most();
      const counts = [boat.hourCounts(at, false), boat.hourCounts(at, true)] as const;

      for (let i = 0; i < fan.length + headings.length; i++) {
        const heading =
          ((i < fan.length ? (fan[i] as number) : (headings[i - fan.length] as number)) + 720) % 360;
        boat.steer(motion, heading, at);
        const y = motion.northKn * stepHours;
        const x = motion.eastKn * stepHours;
        const tack = Math.sin((wind - heading) * RAD) >= 0 ? 1 : -1;
        const changes = from.tack !== 0 && tack !== from.tack;
        const cost = from.cost + stepHours * counts[motion.motoring ? 1 : 0] + (changes ? TACK_HOURS : 0);
        const nm = lengthOf(x, y);
        if (cost + (atLeast - nm) / fastestKn > limit) continue;
        const lat = lat1 + y / DEGREE_NM;
        const lng = lng1 + x / DEGREE_NM / cos;
        const cell = cellAt(lat, lng, corner, false);

        const [leftX, leftY] = [toCornerX - x, toCornerY - y];
        const rank = cost + lengthOf(leftX, leftY) / boat.madeGood(at, directionOf(leftX, leftY));
        if (rank >= cell.rank) continue;
        const { pioneer } = cell;
        if (pioneer) {
          const [dx, dy] = [(lng - pioneer.lng) * 60 * cos, (lat - pioneer.lat) * 60];
          const course = directionOf(dx, dy);
          const hours = lengthOf(dx, dy) / boat.madeGood(pioneer.at, course);
          if (pioneer.cost + hours * pioneer.counts < cost - LATE_STEPS * stepHours) continue;
        }
        if (isBlocked(lat1, lng1, lat, lng)) continue;
        const { speed, twa, motoring } = motion;
        take(cell, rank, {
          lat,
          lng,
          time: now,
          parent: from,
          leg: { hours: stepHours, distanceNm: nm, speed, twa, motoring, headingDeg: heading, turns: [] },
          sailedNm: from.sailedNm + nm,
          at,
          cost,
          corner,
          onWay: false,
          toCornerNm: 0,
          toCornerDeg: 0,
          toGoalNm: 0,
          tack,
        });
      }
    }

    front = taken.flatMap((cell) => {
      const best = cell.best as Reached;
      cell.best = null;
      cell.rank = Number.POSITIVE_INFINITY;
      if (best.onWay) return best;
      // Looked up for those only that are left: weather takes longer than all the rest.
      const place = placed(best);
      if (!isTooRough(place.at, limits)) return place;
      if (place.parent) held.add(place.parent);
      return [];
    });
    if (held.size > 0) front.push(...waiting(held, now));
    for (const place of front) {
      if (leftNm(place) < leftNm(nearest)) nearest = place;
      const cell = cellAt(place.lat, place.lng, place.corner, place.onWay);
      const { pioneer } = cell;
      if (place.leg.speed > 0 && (!pioneer || place.cost < pioneer.cost)) {
        const counts = boat.hourCounts(place.at, false);
        cell.pioneer = { lat: place.lat, lng: place.lng, cost: place.cost, counts, at: place.at };
      }
    }
    if (!(await task.onStep(step, front))) break;
    const { cost: limit } = (arrival as Reached | null) ?? { cost: task.mostCost };
    front = front.filter((place) => place.cost + atLeastNm(place) / fastestKn < limit);
  }
  return { arrival, nearest, outOfWeather: outOfWeather && !arrival };

  /**
   * Who would run into weather beyond the limits waits where it stays bearable: there, or at an earlier place. The
   * sea that the bad weather has passed over is new again.
   */
  function waiting(held: ReadonlySet<Reached>, now: number): Reached[] {
    const isSafe = (place: LatLng, time: number) =>
      !isTooRough(conditionsAt(place.lat, place.lng, time + stepMs / 2), limits);
    for (const cell of cells.values()) if (cell.pioneer && !isSafe(cell.pioneer, now)) cell.pioneer = null;
    const seen = new Set<Reached>();
    const found = new Map<Cell, Reached>();
    for (const from of held) {
      let place: Reached | null = from;
      while (place && !seen.has(place)) {
        seen.add(place);
        let time = place.time;
        while (time < now && isSafe(place, time)) time += stepMs;
        if (time >= now) {
          const hours = (now - place.time) / HOUR_MS;
          const cost = place.cost + hours * boat.hourCounts(place.at, false);
          const cell = cellAt(place.lat, place.lng, place.corner, place.onWay);
          if (cost >= (found.get(cell)?.cost ?? Number.POSITIVE_INFINITY)) break;
          found.set(cell, {
            ...place,
            time: now,
            parent: place,
            leg: { ...NO_LEG, hours, headingDeg: place.leg.headingDeg },
            at: conditionsAt(place.lat, place.lng, now + stepMs / 2),
            cost,
          });
          break;
        }
        place = place.parent;
      }
    }
    return [...found.values()];
  }
}
