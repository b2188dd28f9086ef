import { near, type Station } from '@neaps/tide-database';
import { distancesByWater } from '../../../common/land/distancesByWater';
import { type Afloat, HARBOUR_NM, nearestWater, waterAt } from '../../../common/land/nearestWater';
import { readLand } from '../../../common/land/readLand';
import { type WaterMesh, waterMesh } from '../../../common/land/waterMesh';
import { foldLongitude, haversineNm, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import { gaugesInUse, SAME_HARBOUR_KM } from './gauges';

const KM_PER_NM = METRES_PER_NM / 1000;

/** Farther from a gauge, as `GaugeOfWater` reckons, its tide says little. */
export const REACH_NM = 20;

/**
 * The coarse coast calls creeks and rivers land, so that a gauge far up one seems to stand on the open sea: each mile
 * that place and gauge lie differently far from open water counts as so many, but for a harbour's own gauge.
 */
const INLAND = 4;

export interface GaugeOfWater {
  station: Station;
  /** In a straight line. */
  distanceKm: number;
  /** The longer of the straight line and the way by water, and what `INLAND` adds. */
  reckonedNm: number;
}

/** A position as the coarse coast has it. */
interface Place extends LatLng {
  /** The position itself, or the nearest open water; null far up a river. */
  water: Afloat | null;
  /** How far off that is. */
  inlandNm: number;
}

function placeOf(mesh: WaterMesh, { lat, lng }: LatLng): Place {
  const water = nearestWater(mesh, { lat, lng });
  return { lat, lng, water, inlandNm: water ? haversineNm(lat, lng, water.lat, water.lng) : HARBOUR_NM };
}

interface GaugePlace extends Place {
  nmTo: (water: Afloat) => number;
}

/** Cache size in gauges, some 100 kB each: as many as the largest view shows. */
const KEPT_GAUGES = 1000;
let kept: { mesh: WaterMesh; places: Map<Station, GaugePlace> } | undefined;

/** Where a gauge stands, and how far it is from there by water: one search serves all places around. */
function gaugePlace(mesh: WaterMesh, station: Station): GaugePlace {
  if (kept?.mesh !== mesh || kept.places.size >= KEPT_GAUGES) kept = { mesh, places: new Map() };
  const known = kept.places.get(station);
  if (known) return known;
  const place = placeOf(mesh, { lat: station.latitude, lng: station.longitude });
  const nmTo = place.water ? distancesByWater(mesh, place.water, REACH_NM) : () => 0;
  kept.places.set(station, { ...place, nmTo });
  return { ...place, nmTo };
}

function gaugeFor(mesh: WaterMesh, place: Place, isAsked: (station: Station) => boolean) {
  let best: GaugeOfWater | null = null;
  const around = near({
    latitude: place.lat,
    longitude: foldLongitude(place.lng),
    maxDistance: REACH_NM * KM_PER_NM,
    maxResults: Number.POSITIVE_INFINITY,
    filter: isAsked,
  });
  for (const [station, distanceKm] of around) {
    const straightNm = distanceKm / KM_PER_NM;
    const atMost = best?.reckonedNm ?? REACH_NM;
    if (straightNm >= atMost) break;
    const gauge = gaugePlace(mesh, station);
    const addedNm = distanceKm <= SAME_HARBOUR_KM ? 0 : INLAND * Math.abs(gauge.inlandNm - place.inlandNm);
    if (straightNm + addedNm >= atMost) continue;
    const wayNm = place.water ? gauge.nmTo(place.water) : 0;
    const reckonedNm = Math.max(straightNm, wayNm) + addedNm;
    if (reckonedNm < atMost) best = { station, distanceKm, reckonedNm };
  }
  return best;
}

const isInUse = (station: Station) => gaugesInUse().has(station);

/** The gauge of the water that a place lies on, or a harbour at it; null when none is near enough. */
export function gaugeOfWater(at: LatLng, isAsked = isInUse): GaugeOfWater | null {
  readLand();
  const mesh = waterMesh();
  return gaugeFor(mesh, placeOf(mesh, at), isAsked);
}

/** The same for many places at sea, quicker; null on land, harbours included. */
export function gaugesAtSea(): (at: LatLng) => GaugeOfWater | null {
  readLand();
  const mesh = waterMesh();
  return ({ lat, lng }) => {
    const water = waterAt(mesh, { lat, lng: foldLongitude(lng) });
    if (!water) return null;
    return gaugeFor(mesh, { lat, lng, water: { lat, lng, waters: [water] }, inlandNm: 0 }, isInUse);
  };
}
