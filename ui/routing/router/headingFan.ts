import { directionOf, RAD } from '../../../common/angles';
import type { CostToGo } from './costToGo';
import type { Motion } from './sailing';
import { lengthOf, type SeaCells } from './seaCells';
import { NO_LEG, type SearchNode, type Voyage } from './searchNode';
import { DEGREE_NM, driftInStreams, streamsWithin } from './tidalStreams';

/** Time that a tack or gybe costs: a minute and a half. */
const TACK_HOURS = 0.025;

/** A heading, with its cosine and sine: those of the compass are the same for all nodes. */
export interface Heading {
  deg: number;
  north: number;
  east: number;
}

export const headingOf = (deg: number): Heading => ({
  deg,
  north: Math.cos(deg * RAD),
  east: Math.sin(deg * RAD),
});

/**
 * Headings to try: round the compass, at the best angles to the wind, to the next corner of the way round land, and
 * straight on.
 */
function headingsFrom(
  { conditions, toCornerDeg, parent, leg }: SearchNode,
  { boat }: Voyage,
  compassHeadings: readonly Heading[],
): Heading[] {
  const { speed, direction } = conditions.wind;
  const { upwind, downwind } = boat.bestAngles(speed);
  const others = [direction + upwind, direction - upwind, direction + downwind, direction - downwind];
  others.push(toCornerDeg);
  if (parent) others.push(leg.headingDeg);
  return [...compassHeadings, ...others.map((deg) => headingOf((deg + 720) % 360))];
}

/** The parameters of `sailFan` that are the same for all nodes of a search front. */
export interface Fan {
  /** Evenly round the compass. */
  headings: readonly Heading[];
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
  const { speed: currentKn, direction: currentDeg } = conditions.current;
  const currentNorthKn = currentKn * Math.cos(currentDeg * RAD);
  const currentEastKn = currentKn * Math.sin(currentDeg * RAD);
  const cos = Math.cos(from.lat * RAD);
  const cornerX = toCornerNm * Math.sin(from.toCornerDeg * RAD);
  const cornerY = toCornerNm * Math.cos(from.toCornerDeg * RAD);
  const sailingCost = stepHours * boat.costPerHour(conditions, false);
  const motoringCost = stepHours * boat.costPerHour(conditions, true);
  const streams = streamsWithin(voyage.streams, from, boat.maxSpeedKn * stepHours);
  const motion: Motion = { speed: 0, twa: 0, motoring: false };

  // The innermost loop of the router, run millions of times: cheap checks come first, and hardly any objects are
  // created for a candidate that is discarded.
  for (const { deg: headingDeg, north, east } of headingsFrom(from, voyage, headings)) {
    boat.steer(motion, headingDeg, conditions);
    const northKn = motion.speed * north + currentNorthKn;
    const eastKn = motion.speed * east + currentEastKn;
    let y = northKn * stepHours;
    let x = eastKn * stepHours;
    if (streams) ({ x, y } = driftInStreams(streams, from, { northKn, eastKn }, stepHours));
    const distanceNm = lengthOf(x, y);
    const tack = Math.sin((windDeg - headingDeg) * RAD) >= 0 ? 1 : -1;
    const tacking = from.tack !== 0 && tack !== from.tack ? TACK_HOURS : 0;
    const cost = from.cost + (motion.motoring ? motoringCost : sailingCost) + tacking;
    const lat = from.lat + y / DEGREE_NM;
    const lng = from.lng + x / DEGREE_NM / cos;
    const cell = cells.cellAt(lat, lng, corner, false);
    // This discards most candidates, so it comes first.
    if (cells.isLate(cell, lat, lng, cost) || cost + costToGo(lat, lng) > maxCost) continue;
    const [remainingX, remainingY] = [cornerX - x, cornerY - y];
    const rank =
      cost +
      lengthOf(remainingX, remainingY) / boat.madeGood(conditions, directionOf(remainingX, remainingY));
    if (rank >= cell.rank || isBlocked(from.lat, from.lng, lat, lng)) continue;

    const { speed, twa, motoring } = motion;
    cells.put(cell, rank, {
      lat,
      lng,
      time,
      parent: from,
      leg: { hours: stepHours, distanceNm, speed, twa, motoring, headingDeg, turns: NO_LEG.turns },
      sailedNm: from.sailedNm + distanceNm,
      cost,
      corner,
      onWay: false,
      tack,
    });
  }
}
