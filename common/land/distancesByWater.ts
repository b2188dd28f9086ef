import { haversineNm, type LatLng } from '../sphere';
import { meetsShore } from './landMask';
import type { Afloat } from './nearestWater';
import { Queue } from './queue';
import { type Gate, nextGates, type WaterMesh } from './waterMesh';

/** A place, the miles to it, and where the way turned last; null when it leads there straight. */
interface Reached {
  place: Afloat | Gate;
  nm: number;
  turn: Reached | null;
}

/** Degrees. A water of the open sea is so high, and its gate may lie this far from where a boat passes it. */
const OPEN_SEA = 1;
const OPEN_SEA_NM = 60;

const isOnOpenSea = ({ waters }: Gate) => waters.some(({ south, north }) => north - south >= OPEN_SEA);

const straightNm = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/**
 * The miles by water from one place to others around it, as close along the shore as one can float. One search answers
 * for all of them. `Infinity` where no way is as short as `reachNm`.
 */
export function distancesByWater(mesh: WaterMesh, from: Afloat, reachNm: number): (to: Afloat) => number {
  /** Miles over a place that was reached to one in the same water; straight from the last turn where no shore is in between. */
  const onwards = (over: Reached, to: Afloat | Gate, atMost: number): Reached | null => {
    const turn = over.turn ?? over;
    const nm = turn.nm + straightNm(turn.place, to);
    if (nm >= atMost) return null;
    if (turn === over || !meetsShore(mesh.mask, turn.place.lat, turn.place.lng, to.lat, to.lng))
      return { place: to, nm, turn };
    const round = over.nm + straightNm(over.place, to);
    return round < atMost ? { place: to, nm: round, turn: over } : null;
  };

  const start: Reached = { place: from, nm: 0, turn: null };
  const reached = new Map([[from as Reached['place'], start]]);
  const queue = new Queue<Reached>();
  queue.push(start, 0);
  for (let over = queue.pop(); over; over = queue.pop()) {
    if (reached.get(over.place) !== over) continue; // a shorter way there was found since
    for (const gate of nextGates(mesh, over.place)) {
      const limit = reachNm + (isOnOpenSea(gate) ? OPEN_SEA_NM : 0);
      const next = onwards(over, gate, Math.min(limit, reached.get(gate)?.nm ?? Number.POSITIVE_INFINITY));
      if (!next) continue;
      reached.set(gate, next);
      queue.push(next, next.nm);
    }
  }

  return (to) => {
    const straight = straightNm(from, to);
    if (straight <= reachNm && !meetsShore(mesh.mask, from.lat, from.lng, to.lat, to.lng)) return straight;
    let nm = Number.POSITIVE_INFINITY;
    for (const gate of nextGates(mesh, { waters: to.waters })) {
      const over = reached.get(gate);
      nm = (over && onwards(over, to, nm)?.nm) ?? nm;
    }
    return nm <= reachNm ? nm : Number.POSITIVE_INFINITY;
  };
}
