import { type Box, boxContains, type LatLng } from '../sphere';
import { clearanceNm } from './clearance';
import { outlineRing, partOf, withClosedAreas } from './closedAreas';
import type { Danger } from './dangers';
import { areaFinder } from './keepOut';
import { landMaskOf } from './landBlock';
import type { LandMask } from './landMask';
import type { Ring } from './landRings';
import { isLand, landAndDangers, landMask, nearestCoast } from './landTest';
import { wallAlong } from './outlines';
import { sortShores } from './shoresByBlock';

// What stops a yacht by OpenStreetMap: breakwaters, rocks, wrecks and reefs, in the square degrees that are on board. Each thread gets
// them from the page.

let dangers: readonly Danger[] = [];
/** All of them without the coast, which takes no time to make; null until it is needed. */
let shores: LandMask | null = null;
let finder: ReturnType<typeof areaFinder<Danger>> | null = null;

/** Adds dangers. `first` is the place of the first one in the page's list: a thread may get the same ones twice. */
export function addOsmDangers(more: readonly Danger[], first = dangers.length) {
  dangers = [...dangers, ...more.slice(dangers.length - first)];
  shores = null;
  finder = null;
}

/** All that this thread has. The list is replaced, never changed in place. */
export const osmDangers = () => dangers;

/** So far from land a breakwater can begin, because the coastline is coarse. */
const ROOT_NM = 0.15;
const roots = new WeakMap<Danger, LatLng[][]>();

/** Closes the gap between a breakwater and the coarse coastline, where it is narrowest. */
function rootOf(danger: Danger): LatLng[][] {
  const known = roots.get(danger);
  if (known) return known;
  const { kind, outline } = danger;
  let root: { place: LatLng; nm: number } | undefined;
  if (kind === 'breakwater' && !outline.some(({ lat, lng }) => isLand(lat, lng)))
    for (const place of outline) {
      const reachNm = root?.nm ?? ROOT_NM;
      const nm = clearanceNm(landMask(), place.lat, place.lng, place.lat, place.lng, reachNm);
      if (nm < reachNm) root = { place, nm };
    }
  const coast = root && nearestCoast(root.place.lat, root.place.lng, root.nm + 0.03, 10, 0.01);
  const wall = root && coast ? [wallAlong([root.place, { lat: coast.coastLat, lng: coast.coastLng }])] : [];
  roots.set(danger, wall);
  return wall;
}

const outlinesOf = (some: readonly Danger[]) => some.flatMap((danger) => [danger.outline, ...rootOf(danger)]);

const shoresOf = (some: readonly Danger[]): Ring[] => outlinesOf(some).map(outlineRing);

/** The shores of OpenStreetMap’s dangers, as a mask without any coast; null while there are none. */
export function osmShores(): LandMask | null {
  if (dangers.length > 0) shores ??= landMaskOf(sortShores(shoresOf(dangers)));
  return shores;
}

/** OpenStreetMap’s dangers that a way touches, in its order. */
export function osmDangersOn(way: readonly LatLng[]): Danger[] {
  if (dangers.length === 0) return [];
  finder ??= areaFinder(dangers);
  return finder(way);
}

/** Like `osmShores`, but without those that the given ways lead through, since there is no other way. */
export function osmShoresBeside(ways: readonly (readonly LatLng[])[]): LandMask | null {
  const crossed = new Set(ways.flatMap(osmDangersOn));
  if (crossed.size === 0) return osmShores();
  return landMaskOf(sortShores(shoresOf(dangers.filter((danger) => !crossed.has(danger)))));
}

/** The water in a box without all known dangers. Beyond it only the open sea is water. */
export const waterWithoutDangers = (box: Box): LandMask =>
  withClosedAreas(
    partOf(landAndDangers(), box),
    shoresOf(dangers.filter(({ outline }) => outline.some(({ lat, lng }) => boxContains(box, lat, lng)))),
  );
