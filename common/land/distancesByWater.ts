import { haversineNm, type LatLng } from '../sphere';
import type { Afloat } from './nearestWater';
import { PriorityQueue } from './queue';
import { meetsShore } from './shoresNear';
import { type Gate, nextGates, type WaterMesh } from './waterMesh';

/** A place that the search has reached. */
interface Reached {
  place: Afloat | Gate;
  /** Distance from the start by water. */
  nm: number;
  /** The last turn on the way there; null at the start. */
  turn: Reached | null;
}

/** Extent in latitude of the water mesh's pieces on the open sea, in degrees. Pieces near a shore are smaller. */
const OPEN_SEA_DEG = 1;

/**
 * Extra range of the search on the open sea. It measures ways through the gates, which are the middles of the pieces' sides. Those
 * sides are up to 60 miles long there, so a gate can be farther away than the places behind it.
 */
const OPEN_SEA_NM = 60;

const isOnOpenSea = ({ waters }: Gate) => waters.some(({ south, north }) => north - south >= OPEN_SEA_DEG);

const straightNm = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/**
 * Searches the water around a position once, and returns a function that gives the distance by water to any other one: in
 * miles, `Infinity` beyond `reachNm`. Ways may touch the shore.
 */
export function distancesByWater(mesh: WaterMesh, from: Afloat, reachNm: number): (to: Afloat) => number {
  /**
   * Extends a way to a place in the same piece of water. The new way goes straight from the last turn if no shore is in
   * between. Null if it isn't shorter than `atMost`.
   */
  const extend = (via: Reached, to: Afloat | Gate, atMost: number): Reached | null => {
    const turn = via.turn ?? via;
    const nm = turn.nm + straightNm(turn.place, to);
    if (nm >= atMost) return null;
    if (turn === via || !meetsShore(mesh.mask, turn.place.lat, turn.place.lng, to.lat, to.lng))
      return { place: to, nm, turn };
    const aroundNm = via.nm + straightNm(via.place, to);
    return aroundNm < atMost ? { place: to, nm: aroundNm, turn: via } : null;
  };

  const start: Reached = { place: from, nm: 0, turn: null };
  const reached = new Map([[from as Reached['place'], start]]);
  const queue = new PriorityQueue<Reached>();
  queue.push(start, 0);
  for (let current = queue.pop(); current; current = queue.pop()) {
    if (reached.get(current.place) !== current) continue; // stale: a shorter way has been found since
    for (const gate of nextGates(mesh, current.place)) {
      const limit = reachNm + (isOnOpenSea(gate) ? OPEN_SEA_NM : 0);
      const next = extend(current, gate, Math.min(limit, reached.get(gate)?.nm ?? Number.POSITIVE_INFINITY));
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
      const via = reached.get(gate);
      nm = (via && extend(via, to, nm)?.nm) ?? nm;
    }
    return nm <= reachNm ? nm : Number.POSITIVE_INFINITY;
  };
}
