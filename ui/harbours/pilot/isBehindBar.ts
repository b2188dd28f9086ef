import { TOWN_NM } from '../../../common/land/inlandEnds';
import { isLand, isLandReady, segmentCrossesLand } from '../../../common/land/landTest';
import { openingsOn } from '../../../common/land/openings';
import { destinationPointNm, haversineNm, type LatLng, legCourseDeg } from '../../../common/sphere';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { SEASEEK_POIS } from './seaSeekPois';

const BARS = SEASEEK_POIS.filter(({ hasBar }) => hasBar);

/** Harbours this close to one with a bar are taken to lie behind the same bar. */
const SAME_BAR_NM = 3;

const isBarWithin = (nm: number, { lat, lng }: LatLng) =>
  BARS.some((bar) => Math.abs(bar.lat - lat) * 60 <= nm && haversineNm(bar.lat, bar.lng, lat, lng) <= nm);

/**
 * Whether the entrance to a harbour breaks in an onshore sea, as far as the built-in list knows. Where it returns false, the entrance can
 * break too. For a harbour up a river or in a lagoon, `endsBehindBar` also looks at the way there.
 */
export const isBehindBar = (harbour: LatLng): boolean => isBarWithin(SAME_BAR_NM, harbour);

/** The bars that a way leads over between its ends. Those of its harbours aren't among them: `endsBehindBar` finds the last one's. */
export const barsCrossedBy = (way: readonly LatLng[]) =>
  openingsOn(way).filter(({ opens }) => opens === 'inLowSea');

/** Farthest that a harbour lies from the bar at the mouth of its river or lagoon. */
const FARTHEST_INNER_NM = 40;
/** The same for a river that the coarse coastline lacks. */
const FARTHEST_UP_RIVER_NM = 10;
const STEP_NM = 0.25;
/** A mouth has land this close on both sides, and the harbour with the bar is this close to it. */
const AT_MOUTH_NM = 2;
/** At sea, at least so many of eight directions are free of land for so many miles. In a lagoon hardly any is. */
const OPEN_SEA = { directions: 3, nm: 10 };

function isFree({ lat, lng }: LatLng, courseDeg: number, nm: number): boolean {
  const [toLat, toLng] = destinationPointNm(lat, lng, courseDeg, nm);
  return !segmentCrossesLand(lat, lng, toLat, toLng);
}

const isOpenSea = (place: LatLng) =>
  !isLand(place.lat, place.lng) &&
  [0, 45, 90, 135, 180, 225, 270, 315].filter((course) => isFree(place, course, OPEN_SEA.nm)).length >=
    OPEN_SEA.directions;

/**
 * Whether a way ends at a harbour behind a bar, be it miles up a river or in a lagoon. Until the land is loaded, only the distance of the
 * harbour from the bar counts.
 */
export function endsBehindBar(way: readonly LatLng[]): boolean {
  const harbour = way.at(-1);
  if (!harbour) return false;
  if (isBehindBar(harbour)) return true;
  if (!isLandReady() || !isBarWithin(FARTHEST_INNER_NM, harbour)) return false;
  // From the harbour outwards to the open sea.
  const places = resampleRouteEveryNm(way.toReversed(), STEP_NM).slice(0, FARTHEST_INNER_NM / STEP_NM);
  const water = places.find(({ lat, lng }) => !isLand(lat, lng));
  const inlandNm = water ? haversineNm(harbour.lat, harbour.lng, water.lat, water.lng) : 0;
  if (inlandNm > TOWN_NM && isBarWithin(FARTHEST_UP_RIVER_NM, harbour)) return true;
  for (const [i, place] of places.entries()) {
    if (isOpenSea(place)) return false;
    const next = places[i + 1];
    if (!next || !isBarWithin(AT_MOUTH_NM, place)) continue;
    const course = legCourseDeg(place, next);
    if ([-90, 90].every((side) => !isFree(place, course + side, AT_MOUTH_NM))) return true;
  }
  return false;
}
