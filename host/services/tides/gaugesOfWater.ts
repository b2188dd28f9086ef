import { near, type Station } from '@neaps/tide-database';
import { distancesByWater } from '../../../common/land/distancesByWater';
import { landMask } from '../../../common/land/landTest';
import { type Afloat, HARBOUR_NM, nearestWater, waterAt } from '../../../common/land/nearestWater';
import { readLand } from '../../../common/land/readLand';
import { type WaterMesh, waterMesh } from '../../../common/land/waterMesh';
import { foldLongitude, haversineNm, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import { SAME_HEIGHTS_NM } from '../../../common/tideService';
import { datumOf, gaugesInUse, MEAN_LEVEL, SAME_HARBOUR_KM } from './gauges';

const KM_PER_NM = METRES_PER_NM / 1000;

/** Maximum `effectiveNm` of a gauge. At a greater distance the tide can be quite different. */
export const REACH_NM = 20;

/**
 * Penalty for a gauge in another part of a river. Creeks and rivers are land in the coarse coastline, so the distance by water
 * ignores them. Instead, the difference between the place's and the gauge's distance from open water counts this many times.
 */
const INLAND_PENALTY = 4;

export interface GaugeOfWater {
  station: Station;
  /** In a straight line. */
  distanceKm: number;
  /** By water, or in a straight line if that is longer. */
  waterNm: number;
  /** `waterNm` plus the inland penalty. */
  effectiveNm: number;
}

/** A position and the open water near it, by the coarse coastline. */
interface Place extends LatLng {
  /** The position itself, or the nearest open water; null far up a river. */
  water: Afloat | null;
  /** Distance to `water`; if that is null, the radius within which it was searched for. */
  inlandNm: number;
}

function placeOf(mesh: WaterMesh, { lat, lng }: LatLng): Place {
  const water = nearestWater(mesh, { lat, lng });
  return { lat, lng, water, inlandNm: water ? haversineNm(lat, lng, water.lat, water.lng) : HARBOUR_NM };
}

interface GaugePlace extends Place {
  /** Distance by water, in nautical miles. */
  nmTo: (water: Afloat) => number;
}

/** Cache size in gauges, some 100 kB each: as many as the largest view shows. */
const MAX_CACHED_GAUGES = 1000;
/** Cache for the whole program. Valid for one mesh. */
let cache: { mesh: WaterMesh; places: Map<Station, GaugePlace> } | undefined;

/** The place of a gauge, with the distances by water from it. Cached, because one search serves all places around the gauge. */
function gaugePlace(mesh: WaterMesh, station: Station): GaugePlace {
  if (cache?.mesh !== mesh || cache.places.size >= MAX_CACHED_GAUGES) cache = { mesh, places: new Map() };
  const cached = cache.places.get(station);
  if (cached) return cached;
  const place = placeOf(mesh, { lat: station.latitude, lng: station.longitude });
  let distances: GaugePlace['nmTo'] | undefined;
  const nmTo = (water: Afloat) => {
    distances ??= place.water ? distancesByWater(mesh, place.water, REACH_NM) : () => 0;
    return distances(water);
  };
  const gauge = { ...place, nmTo };
  cache.places.set(station, gauge);
  return gauge;
}

interface Search {
  isCandidate: (station: Station) => boolean;
  inlandPenalty?: number;
  /** Maximum number of gauges, and their maximum `effectiveNm`. */
  count?: number;
  reachNm?: number;
  /** Distance by water between the place and a gauge. */
  byWaterNm?: (water: Afloat, gauge: GaugePlace) => number;
}

/** The gauges with the shortest effective distances, the nearest first. */
function nearestGauges(mesh: WaterMesh, place: Place, search: Search): GaugeOfWater[] {
  const { isCandidate, inlandPenalty = INLAND_PENALTY, count = 1, reachNm = REACH_NM } = search;
  const { byWaterNm = (water, gauge) => gauge.nmTo(water) } = search;
  const nearest: GaugeOfWater[] = [];
  const gaugesAround = near({
    latitude: place.lat,
    longitude: foldLongitude(place.lng),
    maxDistance: reachNm * KM_PER_NM,
    maxResults: Number.POSITIVE_INFINITY,
    filter: isCandidate,
  });
  for (const [station, distanceKm] of gaugesAround) {
    const straightNm = distanceKm / KM_PER_NM;
    const limitNm = nearest[count - 1]?.effectiveNm ?? reachNm;
    if (straightNm >= limitNm) break; // the gauges are sorted by distance, so all others are even farther away
    const gauge = gaugePlace(mesh, station);
    const isSameHarbour = distanceKm <= SAME_HARBOUR_KM;
    // Far up a river nothing is known of the way by water: the nearest gauge counts.
    const isComparable = !isSameHarbour && place.water !== null;
    const penaltyNm = isComparable ? inlandPenalty * Math.abs(gauge.inlandNm - place.inlandNm) : 0;
    if (straightNm + penaltyNm >= limitNm) continue;
    // A mole or an island of the coarse coastline can lie between a harbour and its own gauge.
    const wayNm = place.water && !isSameHarbour ? byWaterNm(place.water, gauge) : 0;
    const waterNm = Math.max(straightNm, wayNm);
    const effectiveNm = waterNm + penaltyNm;
    if (effectiveNm >= limitNm) continue;
    nearest.push({ station, distanceKm, waterNm, effectiveNm });
    nearest.sort((a, b) => a.effectiveNm - b.effectiveNm).splice(count);
  }
  return nearest;
}

const nearestGauge = (mesh: WaterMesh, place: Place, search: Search) =>
  nearestGauges(mesh, place, search)[0] ?? null;

const isInUse = (station: Station) => gaugesInUse().has(station);

/** Maximum distance between a river's mouth and its gauge, and of two places with the same mouth. */
const AT_MOUTH_NM = 5;

/** Whether a gauge lies up another river than a place that has open water near it. */
function isUpAnotherRiver(mesh: WaterMesh, station: Station, { lat, lng }: Afloat): boolean {
  const { water, inlandNm } = gaugePlace(mesh, station);
  return inlandNm > 1 && (!water || haversineNm(lat, lng, water.lat, water.lng) > AT_MOUTH_NM);
}

function gaugeOfPlace(mesh: WaterMesh, place: Place, isCandidate: Search['isCandidate']) {
  const { water } = place;
  const gauge = nearestGauge(mesh, place, { isCandidate });
  if (!water || (gauge && !isUpAnotherRiver(mesh, gauge.station, water))) return gauge;
  const mouth = { lat: water.lat, lng: water.lng, water, inlandNm: 0 };
  const atMouth = nearestGauge(mesh, mouth, { isCandidate });
  // Without one at the mouth, a gauge up another river nearby is still better than none.
  if (!atMouth || atMouth.effectiveNm > AT_MOUTH_NM)
    return gauge ?? nearestGauge(mesh, place, { isCandidate, inlandPenalty: 1 });
  const { latitude, longitude } = atMouth.station;
  const distanceKm = haversineNm(place.lat, place.lng, latitude, longitude) * KM_PER_NM;
  const waterNm = atMouth.waterNm + place.inlandNm;
  return { station: atMouth.station, distanceKm, waterNm, effectiveNm: waterNm };
}

/**
 * The gauge whose tide fits a place best: the nearest one by water. Up a river without a gauge of its own it is that at the mouth,
 * whose tide is only an approximation there. Null when none is near enough.
 */
export function gaugeOfWater(position: LatLng, isCandidate = isInUse): GaugeOfWater | null {
  readLand();
  const mesh = waterMesh(landMask());
  return gaugeOfPlace(mesh, placeOf(mesh, position), isCandidate);
}

/** A place farther than this from open water lies up a river, where the tide changes from mile to mile. */
const UP_RIVER_NM = 2;
/** Number of further gauges that the heights of a more distant one are compared with, and their maximum `effectiveNm`. */
const COMPARED = 4;
const COMPARED_NM = 30;

/** The gauges that tell the tide of a place. */
interface GaugesOfWater extends GaugeOfWater {
  /** Further gauges around a place without one of its own: its heights lie between theirs. */
  others: Station[];
  /** Whether the heights at the place can differ from those of all these gauges. */
  isOutOfRange: boolean;
}

/** `gaugeOfWater`, with those around a place that has none of its own. */
export function gaugesOfWater(position: LatLng, isCandidate = isInUse): GaugesOfWater | null {
  readLand();
  const mesh = waterMesh(landMask());
  const place = placeOf(mesh, position);
  const gauge = gaugeOfPlace(mesh, place, isCandidate);
  if (!gauge) return null;
  const isUpRiver = place.inlandNm > UP_RIVER_NM;
  const hasSameHeights = !isUpRiver && gauge.effectiveNm <= SAME_HEIGHTS_NM;
  if (gauge.distanceKm <= SAME_HARBOUR_KM || hasSameHeights)
    return { ...gauge, others: [], isOutOfRange: false };
  const isAboveMeanLevel = datumOf(gauge.station) === MEAN_LEVEL;
  const distances = place.water && distancesByWater(mesh, place.water, COMPARED_NM);
  const others = nearestGauges(mesh, place, {
    isCandidate: (station) =>
      station !== gauge.station &&
      isCandidate(station) &&
      (datumOf(station) === MEAN_LEVEL) === isAboveMeanLevel &&
      !(place.water && isUpAnotherRiver(mesh, station, place.water)),
    count: COMPARED,
    reachNm: COMPARED_NM,
    byWaterNm: (_, { water }) => (distances && water ? distances(water) : 0),
  });
  const isOutOfRange = isUpRiver && gauge.waterNm > SAME_HEIGHTS_NM;
  return { ...gauge, others: others.map(({ station }) => station), isOutOfRange };
}

/** Faster than `gaugeOfWater` for many places at sea. Null where the coarse coastline has land, as in most harbours. */
export function gaugesAtSea(): (position: LatLng) => GaugeOfWater | null {
  readLand();
  const mesh = waterMesh(landMask());
  return ({ lat, lng }) => {
    const water = waterAt(mesh, { lat, lng: foldLongitude(lng) });
    if (!water) return null;
    const place = { lat, lng, water: { lat, lng, waters: [water] }, inlandNm: 0 };
    return nearestGauge(mesh, place, { isCandidate: isInUse });
  };
}
