import { directionOf, RAD } from '../../../common/angles';
import type { CostToGo } from './costToGo';
import type { Motion } from './sailing';
import { lengthOf, type SeaCells } from './seaCells';
import type { SearchNode, Voyage } from './searchNode';
import { DEGREE_NM, driftInStreams, streamsWithin } from './tidalStreams';

/** Time that a tack or gybe costs: a minute and a half. */
const TACK_HOURS = 0.025;

/**
 * Headings to try: round the compass, at the best angles to the wind, to the next corner of the way round land, and
 * straight on.
 */
function headingsFrom(
  { conditions, toCornerDeg, parent, leg }: SearchNode,
  { boat }: Voyage,
  compassHeadings: readonly number[],
) {
  const { speed, direction } = conditions.wind;
  const { upwind, downwind } = boat.bestAngles(speed);
  const headings = [...compassHeadings, direction + upwind, direction - upwind, direction + downwind];
  headings.push(direction - downwind, toCornerDeg);
  if (parent) headings.push(leg.headingDeg);
  return headings.map((heading) => (heading + 720) % 360);
}

/** The parameters of `sailFan` that are the same for all nodes of a search front. */
export interface Fan {
  /** Evenly round the compass, in degrees. */
  headings: readonly number[];
  /** When the step ends. */
  time: number;
  costToGo: CostToGo;
  /** Upper bound: a candidate from which the goal can't be reached for less is discarded. */
  maxCost: number;
}

/**
 * Sails one step from a node on each heading, and puts the candidates that are the best of their cells into the next
 * search front.
 */
export function sailFan(
  from: SearchNode,
  { headings, time, costToGo, maxCost }: Fan,
  voyage: Voyage,
  cells: SeaCells,
) {
  const { boat, stepHours, isBlocked } = voyage;
  const { conditions, corner, toCornerNm } = from;
  const windDeg = conditions.wind.direction;
  const cos = Math.cos(from.lat * RAD);
  const cornerX = toCornerNm * Math.sin(from.toCornerDeg * RAD);
  const cornerY = toCornerNm * Math.cos(from.toCornerDeg * RAD);
  const sailingCost = stepHours * boat.costPerHour(conditions, false);
  const motoringCost = stepHours * boat.costPerHour(conditions, true);
  const streams = streamsWithin(voyage.streams, from, boat.maxSpeedKn * stepHours);
  const motion: Motion = { speed: 0, northKn: 0, eastKn: 0, twa: 0, motoring: false };

  // The innermost loop of the router, run millions of times: cheap checks come first, and hardly any objects are
  // created for a candidate that is discarded.
  for (const headingDeg of headingsFrom(from, voyage, headings)) {
    boat.steer(motion, headingDeg, conditions);
    let y = motion.northKn * stepHours;
    let x = motion.eastKn * stepHours;
    if (streams) ({ x, y } = driftInStreams(streams, from, motion, stepHours));
    const distanceNm = lengthOf(x, y);
    const tack = Math.sin((windDeg - headingDeg) * RAD) >= 0 ? 1 : -1;
    const tacking = from.tack !== 0 && tack !== from.tack ? TACK_HOURS : 0;
    const cost = from.cost + (motion.motoring ? motoringCost : sailingCost) + tacking;
    const lat = from.lat + y / DEGREE_NM;
    const lng = from.lng + x / DEGREE_NM / cos;
    if (cost + costToGo(lat, lng) > maxCost) continue;
    const cell = cells.cellAt(lat, lng, corner, false);
    const [remainingX, remainingY] = [cornerX - x, cornerY - y];
    const rank =
      cost +
      lengthOf(remainingX, remainingY) / boat.madeGood(conditions, directionOf(remainingX, remainingY));
    if (rank >= cell.rank || cells.isLate(cell, lat, lng, cost)) continue;
    if (isBlocked(from.lat, from.lng, lat, lng)) continue;

    const { speed, twa, motoring } = motion;
    cells.put(cell, rank, {
      lat,
      lng,
      time,
      parent: from,
      leg: { hours: stepHours, distanceNm, speed, twa, motoring, headingDeg, turns: [] },
      sailedNm: from.sailedNm + distanceNm,
      cost,
      corner,
      onWay: false,
      tack,
    });
  }
}
