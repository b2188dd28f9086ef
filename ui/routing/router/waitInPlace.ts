import { haversineNm, initialBearingDeg, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { isTooRough } from './sailing';
import { isWithinLimitsBetween, NO_LEG, pathTo, type SearchNode, type Voyage } from './searchNode';
import { streamsWithin } from './tidalStreams';

/**
 * A slow stretch of the path is replaced by a wait only if that saves at least this much sailing time. Smaller losses come from
 * imprecise steering.
 */
const MIN_HOURS_SAVED = 2;
/**
 * Penalty for each hour of a slow stretch of the path: of two stretches that lose about the same time, the shorter one
 * is replaced by a wait. A stretch from the departure on has no penalty, because it is better to wait in harbour than
 * at sea.
 */
const PENALTY_PER_HOUR = 0.05;
/**
 * Delays of the arrival to try. The search sails along the very edge of bad weather, so a boat that waits may have to
 * arrive a little later.
 */
const DELAYS_HOURS = [0, 0.5, 1, 2, 3];

/** A part of a path that takes longer than the straight way. */
interface Stretch {
  from: SearchNode;
  /** Index of its last node in the path. */
  until: number;
  /** Duration without its waits. */
  sailedHours: number;
  /** Hours that would be saved on the straight way, less the penalty. */
  lostHours: number;
}

/**
 * Finds the stretches that take much longer than the straight way, not counting waits. Returns for each node the worst
 * that begins there and the worst that ends there, the worst of all first.
 */
function slowStretches(places: readonly SearchNode[], { boat }: Voyage): Stretch[] {
  const worst = new Map<string, Stretch>();
  const keep = (key: string, stretch: Stretch) => {
    if (stretch.lostHours > (worst.get(key)?.lostHours ?? MIN_HOURS_SAVED)) worst.set(key, stretch);
  };
  for (const [i, from] of places.entries()) {
    let waited = 0;
    for (let until = i + 1; until < places.length; until++) {
      const { lat, lng, time, leg } = places[until] as SearchNode;
      if (leg.speed === 0) waited += leg.hours;
      const hours = (time - from.time) / HOUR_MS;
      const course = initialBearingDeg(from.lat, from.lng, lat, lng);
      const straight = haversineNm(from.lat, from.lng, lat, lng) / boat.madeGood(from.conditions, course);
      const sailedHours = hours - waited;
      const lostHours = sailedHours - straight - (i > 0 ? PENALTY_PER_HOUR * hours : 0);
      if (lostHours <= MIN_HOURS_SAVED) continue;
      const stretch = { from, until, sailedHours, lostHours };
      keep(`from ${i}`, stretch);
      keep(`until ${until}`, stretch);
    }
  }
  return [...worst.values()].sort((a, b) => b.lostHours - a.lostHours);
}

/**
 * Returns the nodes of a boat that waits at `from`, then sails straight to `to` and arrives at the time of `to`. The
 * legs are computed backwards from the arrival. Null if weather, land, a tidal stream or lack of time prevents it.
 */
function waitThenSail(from: SearchNode, to: SearchNode, voyage: Voyage): SearchNode[] | null {
  const { boat, stepHours, conditionsAt, streams, limits, isBlocked } = voyage;
  if (isBlocked(from.lat, from.lng, to.lat, to.lng)) return null;
  const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
  /** The nodes in reverse order, each with the leg that begins at it. */
  const sailed: Pick<SearchNode, 'lat' | 'lng' | 'time' | 'conditions' | 'leg' | 'sailedNm'>[] = [];
  let { lat, lng, time } = to;
  for (let remainingNm = nm; remainingNm > 0; ) {
    const conditions = conditionsAt(lat, lng, time - (stepHours * HOUR_MS) / 2);
    if (
      !conditions ||
      isTooRough(conditions, limits) ||
      streamsWithin(streams, { lat, lng }, boat.maxSpeedKn * stepHours)
    )
      return null;
    const course = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    const { overGroundKn: madeGood, speed, twa, motoring, headingDeg } = boat.follow(course, conditions);
    if (madeGood <= 0) return null;
    const distanceNm = Math.min(remainingNm, madeGood * stepHours);
    const hours = distanceNm / madeGood;
    remainingNm -= distanceNm;
    ({ lat, lng } = remainingNm > 0 ? placeOnLeg(from, to, remainingNm / nm) : from);
    time -= hours * HOUR_MS;
    if (time <= from.time) return null;
    const leg = { hours, distanceNm, speed, twa, motoring, headingDeg, turns: [] };
    sailed.push({ lat, lng, time, conditions, leg, sailedNm: from.sailedNm + remainingNm });
  }
  // At last, because it takes longest, and most boats lack the time.
  if (!isWithinLimitsBetween(voyage, from, { ...from, time })) return null;
  if (!sailed.every((place, i) => isWithinLimitsBetween(voyage, place, sailed[i - 1] ?? to))) return null;
  const hours = (time - from.time) / HOUR_MS;
  let leg = { ...NO_LEG, hours, headingDeg: from.leg.headingDeg };
  let parent = from;
  const places = sailed.reverse().map((place): SearchNode => {
    parent = { ...from, ...place, leg, parent };
    leg = place.leg;
    return parent;
  });
  return [...places, { ...to, leg, parent, sailedNm: from.sailedNm + nm }];
}

const worstSafety = (path: readonly SearchNode[]) =>
  Math.min(...path.map(({ conditions }) => conditions.safety));

/** The first result that isn't null. */
function firstResult<T, Result>(list: readonly T[], find: (item: T) => Result | null): Result | null {
  for (const item of list) {
    const result = find(item);
    if (result) return result;
  }
  return null;
}

/** Whether a boat that sails the same path earlier by `byMs` would meet weather beyond her limits. */
function isBarredEarlier(path: readonly SearchNode[], byMs: number, voyage: Voyage): boolean {
  const earlier = ({ lat, lng, time }: SearchNode) => ({ lat, lng, time: time - byMs });
  return path.some((to, i) => {
    const from = path[i - 1];
    return from !== undefined && !isWithinLimitsBetween(voyage, earlier(from), earlier(to));
  });
}

/**
 * Replaces sailing to and fro by a wait. While bad weather bars the way, the search keeps the boat moving, because that costs
 * no time; a sailor would heave to or stay in harbour. The new path arrives at about the same time and meets no worse weather.
 * A detour that isn't caused by weather stays. Calls itself until nothing changes; each change saves hours of sailing, so it
 * ends.
 */
export function waitInPlace(end: SearchNode, voyage: Voyage): SearchNode {
  const path = pathTo(end);
  for (const { from, until, sailedHours } of slowStretches(path, voyage)) {
    const to = path[until] as SearchNode;
    const nodesAfter = path.slice(until + 1);
    const safety = worstSafety(path.slice(path.indexOf(from), until + 1));
    const replacement = firstResult(nodesAfter.length > 0 ? [0] : DELAYS_HOURS, (hours) => {
      const time = to.time + hours * HOUR_MS;
      const conditions = voyage.conditionsAt(to.lat, to.lng, time) ?? to.conditions;
      const stretchWithWait = waitThenSail(from, { ...to, time, conditions }, voyage);
      return stretchWithWait && worstSafety(stretchWithWait) >= safety ? stretchWithWait : null;
    });
    const endOfWait = replacement?.[0];
    const arrival = replacement?.at(-1);
    if (!replacement || !endOfWait || !arrival) continue;
    const savedHours = sailedHours - (arrival.time - endOfWait.time) / HOUR_MS;
    if (savedHours < MIN_HOURS_SAVED) continue;
    if (!isBarredEarlier([...replacement, ...nodesAfter], endOfWait.time - from.time, voyage)) continue;
    const savedNm = to.sailedNm - arrival.sailedNm;
    const changed = nodesAfter.reduce(
      (parent, node) => ({ ...node, parent, sailedNm: node.sailedNm - savedNm }),
      arrival,
    );
    return waitInPlace(changed, voyage);
  }
  return end;
}
