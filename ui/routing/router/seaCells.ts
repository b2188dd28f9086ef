import { directionOf, RAD } from '../../../common/angles';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { MIN_SAILING_WIND_KTS } from '../isochroneConfig';
import { type Conditions, isTooRough } from './sailing';
import { type Candidate, type Corner, conditionsAhead, type SearchNode, type Voyage } from './searchNode';

/** Length of a vector. In the innermost loop this is several times faster than `Math.hypot`. */
export const lengthOf = (x: number, y: number) => Math.sqrt(x * x + y * y);

/** Near the start and the goal cells are halved, but stay at least this wide: a share of the distance to them. */
const CELL_SHARE_OF_DISTANCE = 0.15;
/** They also stay at least this wide: a share of the distance that the boat can sail in one step. */
const MIN_CELL_STEPS = 0.45;
/** A node is discarded if an earlier visitor of its cell could be there sooner by more than this share of a step. */
const LATE_STEPS = 0.25;

/** The cheapest arrival in a cell so far, in any step of the search. */
interface Visit extends LatLng {
  cost: number;
  /** Cost of each further hour of sailing from there, in weighted hours: a rough hour counts more than a fair one. */
  costPerHour: number;
  conditions: Conditions;
}

/**
 * A piece of the sea. In each step of the search it keeps one candidate: the one with the lowest estimated cost of the whole
 * passage.
 */
export interface Cell {
  best: Candidate | null;
  /** Estimated cost of the whole passage through `best`, in weighted hours. */
  rank: number;
  cheapestVisit: Visit | null;
  /** Number of recorded gales against which `cheapestVisit` has been checked. */
  galesChecked: number;
}

/** The cells at one latitude, by column. */
interface Row {
  /** Cosine of the latitude. */
  cos: number;
  columns: Map<number, Cell>;
}

/** The sea as a grid of cells that keep the best candidates for the next front: the nodes from which the search continues. */
export interface SeaCells {
  cellAt(lat: number, lng: number, corner: Corner, onWay: boolean): Cell;
  /** Puts a candidate into the next front, in place of the cell's best so far. */
  put(cell: Cell, rank: number, candidate: Candidate): void;
  /** Returns the next front, the best candidate of each cell, and empties the cells for the front after it. */
  takeFront(): Candidate[];
  /** Whether a boat that visited the cell earlier could be at this place much sooner. */
  isLate(cell: Cell, lat: number, lng: number, cost: number): boolean;
  /** Stores a node as its cell's cheapest visit, unless an earlier one was cheaper. */
  recordVisit(node: SearchNode): void;
  /** Forgets earlier visits of cells that have bad weather at this time, because those boats had to leave. */
  recordGale(time: number): void;
}

/**
 * Divides the sea into cells: `cellNm` wide in the open sea, narrower near the start and the goal. Boats that make for
 * different corners of a way round land have separate cells.
 */
export function seaCells(voyage: Voyage, cellNm: number): SeaCells {
  const { start, goal, boat, stepHours, limits } = voyage;
  const startCos = Math.cos(start.lat * RAD);
  const goalCos = Math.cos(goal.lat * RAD);
  const goalLng = unwrapLongitude(goal.lng, start.lng);
  const minSizeNm = boat.maxSpeedKn * stepHours * MIN_CELL_STEPS;
  const lateHours = LATE_STEPS * stepHours;
  /** The rows of cells for each corner, way and level. */
  const layers: Map<number, Row>[] = [];
  const gales: number[] = [];
  let filledCells: Cell[] = [];

  function cellAt(lat: number, lng: number, corner: Corner, onWay: boolean): Cell {
    const fromStart = lengthOf((lat - start.lat) * 60, (lng - start.lng) * 60 * startCos);
    const fromGoal = lengthOf((lat - goal.lat) * 60, (lng - goalLng) * 60 * goalCos);
    const minSizeHereNm = Math.min(fromStart, fromGoal) * CELL_SHARE_OF_DISTANCE;
    let size = cellNm;
    let level = 0;
    while (size / 2 >= minSizeHereNm && size / 2 >= minSizeNm) {
      size /= 2;
      level++;
    }
    const row = Math.floor((lat * 60) / size);
    const layer = (corner.id * 2 + (onWay ? 1 : 0)) * 8 + level;
    layers[layer] ??= new Map();
    const rows = layers[layer] as Map<number, Row>;
    let cellsInRow = rows.get(row);
    if (!cellsInRow) {
      cellsInRow = { cos: Math.cos((((row + 0.5) * size) / 60) * RAD), columns: new Map() };
      rows.set(row, cellsInRow);
    }
    const { cos, columns } = cellsInRow;
    const column = Math.floor((lng * 60 * cos) / size);
    let cell = columns.get(column);
    if (!cell) {
      cell = { best: null, rank: Number.POSITIVE_INFINITY, cheapestVisit: null, galesChecked: 0 };
      columns.set(column, cell);
    }
    return cell;
  }

  /**
   * The cell's cheapest visit, unless a gale has made that boat leave since. Gales are checked only here, because most cells
   * are never looked up again.
   */
  function cheapestVisitIn(cell: Cell): Visit | null {
    for (; cell.cheapestVisit && cell.galesChecked < gales.length; cell.galesChecked++) {
      const conditions = conditionsAhead(voyage, cell.cheapestVisit, gales[cell.galesChecked] as number);
      if (!conditions || isTooRough(conditions, limits)) cell.cheapestVisit = null;
    }
    return cell.cheapestVisit;
  }

  return {
    cellAt,
    put(cell, rank, candidate) {
      if (!cell.best) filledCells.push(cell);
      cell.best = candidate;
      cell.rank = rank;
    },
    takeFront() {
      const front = filledCells.map((cell) => {
        const best = cell.best as Candidate;
        cell.best = null;
        cell.rank = Number.POSITIVE_INFINITY;
        return best;
      });
      filledCells = [];
      return front;
    },
    isLate(cell, lat, lng, cost) {
      const latestCost = cost - lateHours;
      if (!cell.cheapestVisit || cell.cheapestVisit.cost >= latestCost) return false;
      const visit = cheapestVisitIn(cell);
      if (!visit) return false;
      const x = (lng - visit.lng) * 60 * Math.cos(visit.lat * RAD);
      const y = (lat - visit.lat) * 60;
      const hours = lengthOf(x, y) / boat.madeGood(visit.conditions, directionOf(x, y));
      return visit.cost + hours * visit.costPerHour < latestCost;
    },
    recordVisit({ lat, lng, corner, onWay, cost, conditions }) {
      const cell = cellAt(lat, lng, corner, onWay);
      const cheapest = cheapestVisitIn(cell);
      if (cheapest && cheapest.cost <= cost) return;
      const costPerHour = boat.costPerHour(conditions, conditions.wind.speed < MIN_SAILING_WIND_KTS);
      cell.cheapestVisit = { lat, lng, cost, costPerHour, conditions };
      cell.galesChecked = gales.length;
    },
    recordGale: (time) => gales.push(time),
  };
}
