import { haversineNm, initialBearingDeg, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { type Candidate, type Leg, NO_LEG, type SearchNode, toSearchNode, type Voyage } from './searchNode';
import { conditionsInStream, PIECE_HOURS, streamsWithin } from './tidalStreams';

/** Distance to a corner of the way round land, in steps, within which the search tries to sail directly to that corner. */
const NEAR_STEPS = 3;

/**
 * Sails at most one step along the way round land, past its corners. So the search finds the goal itself and the way
 * through narrow waters, which a fan of headings would miss. Null if a boat beside this way can't reach its next corner
 * within the step, the current is too strong, or the weather beyond is unknown.
 */
export function sailAlongWay(
  from: SearchNode,
  voyage: Voyage,
): { node: SearchNode; isAtGoal: boolean } | null {
  const { boat, stepHours, isBlocked } = voyage;
  let { lat, lng, corner } = from;
  if (!from.onWay) {
    if (from.toCornerNm >= NEAR_STEPS * boat.maxSpeedKn * stepHours) return null;
    if (isBlocked(lat, lng, corner.lat, corner.lng)) return null;
  }
  const streams = streamsWithin(voyage.streams, from, boat.maxSpeedKn * stepHours);
  const turns: { lat: number; lng: number; part: number }[] = [];
  let first: Pick<Leg, 'speed' | 'twa' | 'motoring' | 'headingDeg'> | null = null;
  let remainingHours = stepHours;
  let { cost } = from;
  let distanceNm = 0;
  let isAtGoal = false;
  while (remainingHours > 0 && !isAtGoal) {
    const nm = haversineNm(lat, lng, corner.lat, corner.lng);
    const course = initialBearingDeg(lat, lng, corner.lat, corner.lng);
    const time = from.time + (stepHours - remainingHours) * HOUR_MS;
    const conditions = streams
      ? conditionsInStream(from.conditions, streams, lat, lng, time)
      : from.conditions;
    const { overGroundKn, speed, twa, motoring, headingDeg } = boat.follow(course, conditions);
    if (overGroundKn <= 0 && !streams) return null;
    // Against a tidal stream that is too strong she anchors until it turns.
    const kn = Math.max(0, overGroundKn);
    const maxHours = streams ? Math.min(remainingHours, PIECE_HOURS) : remainingHours;
    const reachesCorner = kn * maxHours >= nm;
    const hours = reachesCorner ? nm / kn : maxHours;
    const part = reachesCorner ? 1 : (kn * hours) / nm;
    first ??= { speed, twa, motoring, headingDeg };
    cost += hours * boat.costPerHour(from.conditions, motoring);
    distanceNm += nm * part;
    remainingHours -= hours;
    lat += (corner.lat - lat) * part;
    lng += (unwrapLongitude(corner.lng, lng) - lng) * part;
    if (!reachesCorner) continue;
    isAtGoal = corner.next === null;
    if (corner.next) {
      turns.push({ lat, lng, part: stepHours - remainingHours });
      corner = corner.next;
    }
  }
  if (!from.onWay && !isAtGoal && turns.length === 0) return null;

  const hours = stepHours - remainingHours;
  for (const turn of turns) turn.part /= hours;
  const candidate: Candidate = {
    lat,
    lng,
    time: from.time + hours * HOUR_MS,
    parent: from,
    leg: { ...(first ?? NO_LEG), hours, distanceNm, turns },
    sailedNm: from.sailedNm + distanceNm,
    cost,
    corner,
    onWay: true,
    tack: from.tack,
  };
  // At the goal the later weather may be unknown: it isn't needed there.
  const node =
    toSearchNode(voyage, candidate) ?? (isAtGoal ? toSearchNode(voyage, candidate, from.conditions) : null);
  return node && { node, isAtGoal };
}
