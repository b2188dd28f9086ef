import { QUAY_NM } from '../../../common/land/inlandEnds';
import { keepOut, legTouches } from '../../../common/land/keepOut';
import { isLand, isLandReady, segmentCrossesLand } from '../../../common/land/landTest';
import { type Opening, openingsOn } from '../../../common/land/openings';
import { parsedLine } from '../../../common/land/parsedLine';
import {
  destinationPointNm,
  haversineNm,
  type LatLng,
  legLengthNm,
  placeOnLeg,
} from '../../../common/sphere';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { SEASEEK_POIS } from './seaSeekPois';

/** Harbours this close to one with a bar are taken to lie behind the same bar. */
const SAME_BAR_NM = 3;

/** Half the way to the nearest built-in harbour that is known to have none: the bar of Empuriabrava doesn't close Roses. */
function reachNm(bar: LatLng): number {
  const others = SEASEEK_POIS.filter(
    ({ type, hasBar, lat }) => type !== 'anchorage' && !hasBar && Math.abs(lat - bar.lat) * 60 <= SAME_BAR_NM,
  );
  const distancesNm = others.map(({ lat, lng }) => haversineNm(lat, lng, bar.lat, bar.lng));
  const nearestNm = Math.min(...distancesNm);
  return nearestNm <= SAME_BAR_NM ? nearestNm / 2 : SAME_BAR_NM;
}

const BARS = SEASEEK_POIS.filter(({ hasBar }) => hasBar).map((bar) => ({ ...bar, reachNm: reachNm(bar) }));

const barsWithin = (nm: number, { lat, lng }: LatLng, bars = BARS) =>
  bars.filter((bar) => Math.abs(bar.lat - lat) * 60 <= nm && haversineNm(bar.lat, bar.lng, lat, lng) <= nm);

/** The bars behind which a place lies, if it is in a river, a lagoon or a harbour. */
const barsAround = (place: LatLng, bars = BARS) =>
  barsWithin(SAME_BAR_NM, place, bars).filter(
    (bar) => haversineNm(bar.lat, bar.lng, place.lat, place.lng) <= bar.reachNm,
  );

/**
 * Whether the entrance to a harbour breaks in an onshore sea, as far as the built-in list knows. Where it returns false, the entrance can
 * break too. `barsOn` also finds the bar at the mouth of the river or lagoon in which a harbour lies.
 */
export const isBehindBar = (harbour: LatLng): boolean => barsAround(harbour).length > 0;

/**
 * At sea, at least so many of eight directions are free of land for so many miles. In a bay it may be fewer, but then so many neighbouring
 * ones of `COURSES`. Behind a bar hardly any is.
 */
const OPEN_SEA = { ofEight: 3, neighbours: 5, nm: 10 };
const COURSES = Array.from({ length: 24 }, (_, i) => 15 * i);

const hasLand = ({ lat, lng }: LatLng, courseDeg: number, withinNm = OPEN_SEA.nm) => {
  const [toLat, toLng] = destinationPointNm(lat, lng, courseDeg, withinNm);
  return segmentCrossesLand(lat, lng, toLat, toLng);
};

/** Waters behind bars that are as wide as a sea, drawn along the islands and through the land around, to about half a mile. */
const WIDE_SOUNDS = [
  // Pamlico and Albemarle Sound
  '35.78 -75.54, 35.59 -75.47, 35.35 -75.50, 35.25 -75.54, 35.21 -75.70, 35.13 -75.89, 35.06 -76.03, 34.95 -76.20, 34.95 -76.90, 35.50 -77.10, 36.20 -76.80, 36.20 -75.78, 35.90 -75.60',
  // the western Waddenzee and the IJsselmeer
  '52.96 4.75, 53.05 4.75, 53.17 4.87, 53.30 5.07, 53.36 5.20, 53.43 5.55, 53.45 5.90, 53.35 5.90, 53.15 5.50, 52.85 5.80, 52.50 5.90, 52.30 5.60, 52.30 4.90, 52.90 4.85',
  // Port Phillip
  '-38.29 144.62, -38.30 144.66, -38.34 144.73, -38.37 144.80, -38.40 144.95, -38.30 145.20, -37.75 145.20, -37.75 144.30, -38.20 144.30',
].map((outline) => keepOut(parsedLine(outline)));

/** Whether a place lies outside all bars. False until the land is loaded: a place near a bar then counts as behind it. */
export const isOpenSea = (place: LatLng): boolean =>
  isLandReady() &&
  !isLand(place.lat, place.lng) &&
  !WIDE_SOUNDS.some((sound) => legTouches(sound, place, place)) &&
  hasFreeHorizon(place);

function hasFreeHorizon(place: LatLng): boolean {
  const isFree = (courseDeg: number) => !hasLand(place, courseDeg);
  const freeOfEight = COURSES.filter((courseDeg) => courseDeg % 45 === 0 && isFree(courseDeg)).length;
  if (freeOfEight >= OPEN_SEA.ofEight) return true;
  if (freeOfEight === 0) return false; // as in most rivers: the others needn't be looked at
  const free = new Set(COURSES.filter(isFree));
  return COURSES.some((first) =>
    COURSES.slice(0, OPEN_SEA.neighbours).every((next) => free.has((first + next) % 360)),
  );
}

const STEP_NM = 0.5;

const nmBetween = (a: LatLng, b: LatLng) => haversineNm(a.lat, a.lng, b.lat, b.lng);

/** Where a way is at open sea off a bar: the place nearest to the bar, be it a turn. Null if the way stays behind it. */
export const mouthOn = (way: readonly LatLng[], bar: LatLng): LatLng | null =>
  [...way, ...resampleRouteEveryNm(way, STEP_NM)]
    .sort((a, b) => nmBetween(a, bar) - nmBetween(b, bar))
    .find(isOpenSea) ?? null;

/** A sea bends round headlands. So land to windward of a mouth has to reach so far to each side. */
const LEE_DEG = 45;

/** Whether the sea that is met at a place outside comes from the land at a mouth, so that it doesn't break there. */
export const isFromLand = (mouth: LatLng, outside: LatLng, fromDeg: number): boolean =>
  [-LEE_DEG, 0, LEE_DEG].every((deg) => hasLand(mouth, fromDeg + deg)) &&
  hasLand(outside, fromDeg, OPEN_SEA.nm + nmBetween(mouth, outside));

/** The harbours with a bar that a leg passes on the inside, or at the quay where the harbour lies on an open coast. */
function harbourBarsOn(from: LatLng, to: LatLng) {
  const nm = legLengthNm(from, to);
  const bars = barsWithin(nm + SAME_BAR_NM, from);
  if (bars.length === 0 || nm === 0) return []; // in harbour she passes none
  const steps = Math.ceil(nm / STEP_NM);
  const places = Array.from({ length: steps + 1 }, (_, i) => placeOnLeg(from, to, i / steps));
  return places.flatMap((place) => {
    const near = barsAround(place, bars);
    if (near.length === 0) return [];
    const atQuay = barsWithin(QUAY_NM, place, near);
    return atQuay.length > 0 || isOpenSea(place) ? atQuay : near;
  });
}

/** A bar at the entrance of a harbour, whose position it has, or one on the way that has a name of its own. */
export type Bar = Omit<Opening, 'outline'> & LatLng;

/**
 * The bars that a way leads over, each once: those of the harbours at which it begins, calls or ends, be they miles up a river or in a
 * lagoon, and others on it.
 */
export function barsOn(way: readonly LatLng[]): Bar[] {
  const harbours = way.slice(1).flatMap((to, i) => harbourBarsOn(way[i] as LatLng, to));
  return [
    ...openingsOn(way)
      .filter(({ opens }) => opens === 'inLowSea')
      .map(({ outline, ...bar }) => ({ ...bar, ...(outline[0] as LatLng) })),
    ...[...new Set(harbours)].map(({ name, lat, lng }) => ({
      name,
      lat,
      lng,
      heightM: null,
      opens: 'inLowSea' as const,
    })),
  ];
}
