import { RAD } from '../../../common/angles';
import { haversineNm, type LatLng, longitudeDifference, placeOnLeg } from '../../../common/sphere';
import type { PoiType } from './seaSeekPoi';
import { type BuiltInPoi, SEASEEK_POIS } from './seaSeekPois';

export interface NearbyPoi {
  poi: BuiltInPoi;
  /** Rounded to a tenth of a mile. */
  distanceNm: number;
}

/**
 * Returns the places of the built-in pilot guide (SeaSeek) within a radius, the nearest first. The list is incomplete: an empty
 * result doesn't mean that there is no harbour.
 */
export function nearbySeaSeekPOIs(lat: number, lng: number, radiusNm: number, atMost: number): NearbyPoi[] {
  return SEASEEK_POIS.map((poi) => ({ poi, distanceNm: haversineNm(lat, lng, poi.lat, poi.lng) }))
    .filter(({ distanceNm }) => distanceNm <= radiusNm)
    .map(({ poi, distanceNm }) => ({ poi, distanceNm: Math.round(distanceNm * 10) / 10 }))
    .sort((a, b) => a.distanceNm - b.distanceNm)
    .slice(0, atMost);
}

export function nearbySeaSeekPOIsOfTypes(
  lat: number,
  lng: number,
  radiusNm: number,
  types: readonly PoiType[],
  atMost: number,
): NearbyPoi[] {
  // Without a limit, because `atMost` counts only the places of these types.
  return nearbySeaSeekPOIs(lat, lng, radiusNm, Number.POSITIVE_INFINITY)
    .filter(({ poi }) => types.includes(poi.type))
    .slice(0, atMost);
}

/** Returns the distance from a position to the nearest point of a leg, which crosses 180° if that is shorter. */
export function distanceToSegmentNm(position: LatLng, from: LatLng, to: LatLng): number {
  // The nearest point is found on a plane around the position, with both axes in degrees of latitude.
  const lngScale = Math.cos(position.lat * RAD);
  const x = longitudeDifference(position.lng, from.lng) * lngScale;
  const y = from.lat - position.lat;
  const dx = longitudeDifference(from.lng, to.lng) * lngScale;
  const dy = to.lat - from.lat;
  const share = Math.max(0, Math.min(1, -(x * dx + y * dy) / (dx * dx + dy * dy || 1)));
  const nearest = placeOnLeg(from, to, share);
  return haversineNm(position.lat, position.lng, nearest.lat, nearest.lng);
}
