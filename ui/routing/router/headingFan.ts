import { directionOf, RAD } from '../../../common/angles';
import type { CostToGo } from './costToGo';
import type { Reached, Voyage } from './reached';
import type { Motion } from './sailing';
import { lengthOf, type SeaCells } from './seaCells';
import { carried, streamsWithin } from './tidalStreams';

/** Miles in a degree of latitude. */
const DEGREE_NM = 3440.065 * RAD;
/** Changing tack costs a minute and a half. */
const TACK_HOURS = 0.025;

/** Those round the compass, and the likeliest to be best: the best angles to the wind, to the corner, straight on. */
function headingsFrom({ at, toCornerDeg, parent, leg }: Reached, { boat }: Voyage, round: readonly number[]) {
  const { speed, direction } = at.wind;
  const { upwind, downwind } = boat.bestAngles(speed);
  const headings = [...round, direction + upwind, direction - upwind, direction + downwind];
  headings.push(direction - downwind, toCornerDeg);
  if (parent) headings.push(leg.headingDeg);
  return headings.map((heading) => (heading + 720) % 360);
}

export interface Fan {
  /** Degrees, evenly round the compass. */
  headings: readonly number[];
  /** When the step ends. */
  time: number;
  costToGo: CostToGo;
  /** Upper bound: a place from which the goal can't be reached for less is dropped. */
  mostCost: number;
}

/** Sails one step from a place on each heading, and puts into the next front what is the best of its cell. */
export function sailFan(
  from: Reached,
  { headings, time, costToGo, mostCost }: Fan,
  voyage: Voyage,
  cells: SeaCells,
) {
  const { boat, stepHours, isBlocked } = voyage;
  const { at, corner, toCornerNm } = from;
  const windDeg = at.wind.direction;
  const cos = Math.cos(from.lat * RAD);
  const cornerX = toCornerNm * Math.sin(from.toCornerDeg * RAD);
  const cornerY = toCornerNm * Math.cos(from.toCornerDeg * RAD);
  const sailingCost = stepHours * boat.hourCounts(at, false);
  const motoringCost = stepHours * boat.hourCounts(at, true);
  const streams = streamsWithin(voyage.streams, from, boat.fastest * stepHours);
  const motion: Motion = { speed: 0, northKn: 0, eastKn: 0, twa: 0, motoring: false };

  // The innermost loop of the router, run millions of times: the cheap questions come first, and nothing is created
  // for a heading that leads nowhere.
  for (const headingDeg of headingsFrom(from, voyage, headings)) {
    boat.steer(motion, headingDeg, at);
    let y = motion.northKn * stepHours;
    let x = motion.eastKn * stepHours;
    if (streams) ({ x, y } = carried(streams, from, motion, stepHours));
    const distanceNm = lengthOf(x, y);
    const tack = Math.sin((windDeg - headingDeg) * RAD) >= 0 ? 1 : -1;
    const tacking = from.tack !== 0 && tack !== from.tack ? TACK_HOURS : 0;
    const cost = from.cost + (motion.motoring ? motoringCost : sailingCost) + tacking;
    const lat = from.lat + y / DEGREE_NM;
    const lng = from.lng + x / DEGREE_NM / cos;
    if (cost + costToGo(lat, lng) > mostCost) continue;
    const cell = cells.at(lat, lng, corner, false);
    const [leftX, leftY] = [cornerX - x, cornerY - y];
    const rank = cost + lengthOf(leftX, leftY) / boat.madeGood(at, directionOf(leftX, leftY));
    if (rank >= cell.rank || cells.isLate(cell, lat, lng, cost)) continue;
    if (isBlocked(from.lat, from.lng, lat, lng)) continue;

    const { speed, twa, motoring } = motion;
    cells.take(cell, rank, {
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
