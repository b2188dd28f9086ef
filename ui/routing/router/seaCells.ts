import { directionOf, RAD } from '../../../common/angles';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { LEAST_SAILING_WIND_KTS } from '../isochroneConfig';
import { type Corner, conditionsAhead, type Landing, type Reached, type Voyage } from './reached';
import { type Conditions, isTooRough } from './sailing';

/** Several times faster than `Math.hypot`, in the innermost loop. */
export const lengthOf = (x: number, y: number) => Math.sqrt(x * x + y * y);

/** Cells get smaller towards both ends, to a share of the distance from them, but never below a share of a step's way. */
const SPREAD = 0.15;
const SMALLEST_CELL = 0.45;
/** A place that others reached so many steps earlier is not worth going to. */
const LATE_STEPS = 0.25;

/** The earliest anybody has been in a cell. */
interface Pioneer extends LatLng {
  cost: number;
  /** How much an hour counts that is sailed on from there. */
  counts: number;
  at: Conditions;
}

/** A piece of the sea, of which each front keeps the place from which the goal is soonest reached. */
export interface Cell {
  best: Landing | null;
  /** The weighted hours that the best place promises for the whole passage. */
  rank: number;
  pioneer: Pioneer | null;
  /** How many of the gales so far the pioneer is known to have outlasted. */
  outlasted: number;
}

export interface SeaCells {
  at(lat: number, lng: number, corner: Corner, onWay: boolean): Cell;
  /** Puts a place into the next front, instead of the cell's best so far. */
  take(cell: Cell, rank: number, place: Landing): void;
  /** The next front: the best place of each cell. The cells are then free for the front after it. */
  takeFront(): Landing[];
  /** Whether a place in a cell would be reached much later than others could have been there. */
  isLate(cell: Cell, lat: number, lng: number, cost: number): boolean;
  /** Makes a place its cell's pioneer if nobody was there earlier. */
  settle(place: Reached): void;
  /** Sea that bad weather passes over at this time is new again: who was there before has fled. */
  galeAt(time: number): void;
}

/** The sea in cells: `cellNm` wide in the open, narrower near both ends, and apart for each corner that is made for. */
export function seaCells(voyage: Voyage, cellNm: number): SeaCells {
  const { start, goal, boat, stepHours, limits } = voyage;
  const startCos = Math.cos(start.lat * RAD);
  const goalCos = Math.cos(goal.lat * RAD);
  const goalLng = unwrapLongitude(goal.lng, start.lng);
  const smallestNm = boat.fastest * stepHours * SMALLEST_CELL;
  const lateHours = LATE_STEPS * stepHours;
  const cells = new Map<number, Cell>();
  const gales: number[] = [];
  let taken: Cell[] = [];

  function at(lat: number, lng: number, corner: Corner, onWay: boolean): Cell {
    const fromStart = lengthOf((lat - start.lat) * 60, (lng - start.lng) * 60 * startCos);
    const fromGoal = lengthOf((lat - goal.lat) * 60, (lng - goalLng) * 60 * goalCos);
    const room = Math.min(fromStart, fromGoal) * SPREAD;
    let size = cellNm;
    let level = 0;
    while (size / 2 >= room && size / 2 >= smallestNm) {
      size /= 2;
      level++;
    }
    const row = Math.floor((lat * 60) / size);
    const column = Math.floor((lng * 60 * Math.cos((((row + 0.5) * size) / 60) * RAD)) / size);
    const kind = (corner.id * 2 + (onWay ? 1 : 0)) * 8 + level;
    const key = (kind * 65_536 + row + 32_768) * 131_072 + column + 65_536;
    let cell = cells.get(key);
    if (!cell) {
      cell = { best: null, rank: Number.POSITIVE_INFINITY, pioneer: null, outlasted: 0 };
      cells.set(key, cell);
    }
    return cell;
  }

  /** Lazily computed: most of the sea lies far from the front. */
  function pioneerOf(cell: Cell): Pioneer | null {
    for (; cell.pioneer && cell.outlasted < gales.length; cell.outlasted++) {
      const then = conditionsAhead(voyage, cell.pioneer, gales[cell.outlasted] as number);
      if (!then || isTooRough(then, limits)) cell.pioneer = null;
    }
    return cell.pioneer;
  }

  return {
    at,
    take(cell, rank, place) {
      if (!cell.best) taken.push(cell);
      cell.best = place;
      cell.rank = rank;
    },
    takeFront() {
      const front = taken.map((cell) => {
        const best = cell.best as Landing;
        cell.best = null;
        cell.rank = Number.POSITIVE_INFINITY;
        return best;
      });
      taken = [];
      return front;
    },
    isLate(cell, lat, lng, cost) {
      const pioneer = pioneerOf(cell);
      if (!pioneer) return false;
      const x = (lng - pioneer.lng) * 60 * Math.cos(pioneer.lat * RAD);
      const y = (lat - pioneer.lat) * 60;
      const hours = lengthOf(x, y) / boat.madeGood(pioneer.at, directionOf(x, y));
      return pioneer.cost + hours * pioneer.counts < cost - lateHours;
    },
    settle({ lat, lng, corner, onWay, cost, at: conditions }) {
      const cell = at(lat, lng, corner, onWay);
      const before = pioneerOf(cell);
      if (before && before.cost <= cost) return;
      const counts = boat.hourCounts(conditions, conditions.wind.speed < LEAST_SAILING_WIND_KTS);
      cell.pioneer = { lat, lng, cost, counts, at: conditions };
      cell.outlasted = gales.length;
    },
    galeAt: (time) => gales.push(time),
  };
}
