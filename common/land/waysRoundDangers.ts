import { type Box, boxAround, haversineNm, type LatLng, pathLengthNm, placeOnLeg } from '../sphere';
import { clearanceNm } from './clearance';
import type { Danger } from './dangers';
import { offHarbours, QUAY_NM } from './inlandEnds';
import type { LandMask } from './landMask';
import { landAndDangers } from './landTest';
import { exactCost, IN_SOUNDS, legCost } from './legCost';
import { osmDangersOn, osmShores, waterWithoutDangers } from './osmDangers';
import { type Cost, wayCost } from './straightenedWay';
import { waterMesh } from './waterMesh';
import { type Way, type WayOptions, waysRoundLand } from './waysRoundLand';

// The way round land is found first. Where it meets a danger of OpenStreetMap, or passes one closer than land, that stretch is found
// again with all of these closed. If there is no other way, the stretch stays, and the danger is named: anybody can edit the map.

export interface ClearWay extends Way {
  /** OpenStreetMap’s dangers that it still touches, without those in its harbours. */
  dangers: readonly Danger[];
}

/** Longest detour round a danger of OpenStreetMap. */
const MAX_DETOUR_NM = 25;
/** What such a detour may cost beyond its length, because it is close to land. */
const NARROWS_NM = 25;
/** A stretch is found again if OpenStreetMap’s dangers make it dearer by more miles than this. */
const NEARER_NM = 0.2;
/** Length of the pieces that a way is divided into. A stretch begins at least one piece before its danger. */
const PIECE_NM = 25;
/** Beyond a stretch the water is searched so far for a way round. */
const ROOM_DEG = 0.5;

/** A part of a way, from one of its points to another, by their indices. */
interface Stretch {
  from: number;
  to: number;
}

/** A stretch that is replaced by another way. */
interface Detour extends Stretch {
  found: Way;
}

/** Adds points to long legs. The others stay the same objects. */
const inPieces = (points: readonly LatLng[]): LatLng[] =>
  points.flatMap((to, i) => {
    const from = points[i - 1];
    const nm = from ? haversineNm(from.lat, from.lng, to.lat, to.lng) : 0;
    const count = Math.ceil(nm / PIECE_NM) || 1;
    const between = Array.from({ length: count - 1 }, (_, k) =>
      placeOnLeg(from as LatLng, to, (k + 1) / count),
    );
    return [...between, to];
  });

/** The stretches around legs, each with a piece more at both ends. */
function stretchesAround(legs: readonly number[], last: number): Stretch[] {
  const stretches: Stretch[] = [];
  for (const leg of legs) {
    const [from, to] = [Math.max(0, leg - 1), Math.min(last, leg + 2)];
    const before = stretches.at(-1);
    if (before && from < before.to) before.to = to;
    else stretches.push({ from, to });
  }
  return stretches;
}

const costIn = (mask: LandMask): Cost => exactCost(legCost(mask, [], IN_SOUNDS));

/** Drops the given points of a way where a boat can as well go straight on. */
function withoutIdle(way: readonly LatLng[], idle: ReadonlySet<LatLng>, shores: LandMask): LatLng[] {
  const costs = [landAndDangers(), shores].map(costIn);
  const points = [...way];
  for (let i = points.length - 2; i > 0; i--) {
    const [before, turn, after] = points.slice(i - 1, i + 2) as [LatLng, LatLng, LatLng];
    if (
      idle.has(turn) &&
      costs.every((cost) => cost(before, after) <= wayCost([before, turn, after], cost) + 0.05)
    )
      points.splice(i, 1);
  }
  return points;
}

/** Leads a way round OpenStreetMap’s dangers on it. */
function roundDangers(way: Way, shores: LandMask, options: WayOptions): Way {
  const points = inPieces(way.points);
  const last = points.length - 1;
  /** The ends of a leg, without the part of it that is in a harbour. */
  const legAt = (i: number) =>
    offHarbours({
      points: points.slice(i, i + 2),
      inlandNm: [i === 0 ? way.inlandNm[0] : 0, i === last - 1 ? way.inlandNm[1] : 0],
    });
  const isNear = (i: number) => {
    const [from, to] = legAt(i);
    const { offingNm } = IN_SOUNDS;
    return from && to && clearanceNm(shores, from.lat, from.lng, to.lat, to.lng, offingNm) < offingNm;
  };
  const nearLegs = points.slice(1).flatMap((_, i) => (isNear(i) ? [i] : []));

  /** The way from one end of a stretch to the other with these dangers closed; null if there is none that will do. */
  const wayRound = ({ from, to }: Stretch, water: LandMask): Way | null => {
    const [start, goal] = [points[from], points[to]] as [LatLng, LatLng];
    const nm = pathLengthNm(points.slice(from, to + 1));
    const atMostNm = nm + MAX_DETOUR_NM + NARROWS_NM;
    const [found] = waysRoundLand(start, goal, { ...options, bothSides: false, atMostNm }, waterMesh(water));
    if (!found || found.distanceNm > nm + MAX_DETOUR_NM) return null;
    // A harbour whose entrance is closed keeps its way.
    const inlandNm = [
      from === 0 ? way.inlandNm[0] + QUAY_NM : 0,
      to === last ? way.inlandNm[1] + QUAY_NM : 0,
    ];
    return found.inlandNm.every((nm, i) => nm <= (inlandNm[i] as number)) ? found : null;
  };

  const detours = ({ from, to }: Stretch): Detour[] => {
    const water = waterWithoutDangers(boxAround(points.slice(from, to + 1), ROOM_DEG) as Box);
    const [here, builtIn] = [costIn(water), costIn(landAndDangers())];
    const legs = nearLegs.filter((i) => i >= from && i < to);
    if (!legs.some((i) => wayCost(legAt(i), here) > wayCost(legAt(i), builtIn) + NEARER_NM)) return [];
    const found = wayRound({ from, to }, water);
    if (found) return [{ from, to, found }];
    // One danger may bar the only way, and another one not.
    const gap = legs.find((leg, i) => i > 0 && leg - 1 > (legs[i - 1] as number));
    return gap === undefined ? [] : [...detours({ from, to: gap - 1 }), ...detours({ from: gap - 1, to })];
  };

  const line = [...points];
  let { inlandNm, ashoreNm } = way;
  for (const { from, to, found } of stretchesAround(nearLegs, last).flatMap(detours).reverse()) {
    line.splice(from + 1, to - from - 1, ...found.points.slice(1, -1));
    const ends = (old: Way['inlandNm'], now: Way['inlandNm']) =>
      [from === 0 ? now[0] : old[0], to === last ? now[1] : old[1]] as const;
    inlandNm = ends(inlandNm, found.inlandNm);
    ashoreNm = ends(ashoreNm, found.ashoreNm);
  }
  const added = new Set(points.filter((point) => !way.points.includes(point)));
  const clear = withoutIdle(line, added, shores);
  return { points: clear, distanceNm: pathLengthNm(clear), inlandNm, ashoreNm };
}

/** Like `waysRoundLand`, but also round OpenStreetMap’s dangers that are on board. */
export function waysRoundDangers(from: LatLng, to: LatLng, options: WayOptions = {}): ClearWay[] {
  const ways = waysRoundLand(from, to, options);
  const shores = osmShores();
  if (!shores) return ways.map((way) => ({ ...way, dangers: [] }));
  return ways.map((way) => {
    const clear = roundDangers(way, shores, options);
    return { ...clear, dangers: osmDangersOn(offHarbours(clear)) };
  });
}
