import { haversineNm, type LatLng } from '../sphere';
import { landStretches } from './landMask';
import { landMask } from './landTest';
import { nearestWater } from './nearestWater';
import { waterMesh } from './waterMesh';

export type Leg = readonly [from: LatLng, to: LatLng];

/** A stretch of a leg, by how far along it begins and ends, from 0 to 1. */
export interface Stretch {
  from: number;
  to: number;
}

/** Miles from a harbour's waypoint to the nearest water; 0 where it is on the water, null far inland. */
function inlandNm(place: LatLng): number | null {
  const water = nearestWater(waterMesh(), place);
  return water && haversineNm(place.lat, place.lng, water.lat, water.lng);
}

/**
 * Where a leg, straight in latitude and longitude, leads over land. A harbour that the coarse coast calls land
 * doesn't count: from there a leg may take twice the way to the nearest water, and half a mile.
 */
export function landOnLeg(start: LatLng, end: LatLng): Stretch[] {
  const legNm = haversineNm(start.lat, start.lng, end.lat, end.lng);
  const isHarbour = ({ from, to }: Stretch) => {
    const inland = from === 0 ? inlandNm(start) : to === 1 ? inlandNm(end) : null;
    return inland !== null && (to - from) * legNm <= 2 * inland + 0.5;
  };
  return landStretches(landMask(), start, end).filter((stretch) => !isHarbour(stretch));
}
