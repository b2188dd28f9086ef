import { RAD } from '../../../common/angles';
import { haversineNm, type LatLng, longitudeDifference, placeOnLeg } from '../../../common/sphere';
import type { PoiType } from './seaSeekPoi';
import { type BuiltInPoi, SEASEEK_POIS } from './seaSeekPois';

export interface NearbyPoi {
  poi: BuiltInPoi;
  /** To a tenth of a mile. */
  distanceNm: number;
}

/** The built-in places within a radius, the nearest first. That there is none says nothing about the coast. */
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
  return nearbySeaSeekPOIs(lat, lng, radiusNm, Number.POSITIVE_INFINITY)
    .filter(({ poi }) => types.includes(poi.type))
    .slice(0, atMost);
}

/** The miles from a position to the nearest point of a leg, which goes the short way round. */
export function distanceToSegmentNm(at: LatLng, from: LatLng, to: LatLng): number {
  // Miles east and north of the position: near it, where it matters, the world is flat.
  const milesEast = Math.cos(at.lat * RAD);
  const [x, y] = [longitudeDifference(at.lng, from.lng) * milesEast, from.lat - at.lat];
  const [dx, dy] = [longitudeDifference(from.lng, to.lng) * milesEast, to.lat - from.lat];
  const part = Math.max(0, Math.min(1, -(x * dx + y * dy) / (dx * dx + dy * dy || 1)));
  const nearest = placeOnLeg(from, to, part);
  return haversineNm(at.lat, at.lng, nearest.lat, nearest.lng);
}
