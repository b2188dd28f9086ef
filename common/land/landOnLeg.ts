import { haversineNm, type LatLng, placeOnLeg } from '../sphere';
import { isThroughCanal } from './canals';
import { TOWN_NM } from './inlandEnds';
import { landMask } from './landTest';
import { nearestWater } from './nearestWater';
import { isPort } from './ports';
import { landStretches } from './shoresNear';
import { waterMesh } from './waterMesh';

export type Leg = readonly [from: LatLng, to: LatLng];

/** A stretch of a leg, as fractions of its length from 0 to 1. */
export interface Stretch {
  from: number;
  to: number;
}

/** A leg may reach the water so much farther from a harbour than the nearest water is. */
const BESIDE_NM = 0.25;

/** Whether a harbour is left or entered where a leg meets the shore: there, and not across its island, is the nearest water. */
function isAtHarbour(harbour: LatLng, shore: LatLng): boolean {
  const water = nearestWater(waterMesh(), harbour);
  if (!water) return false;
  const inlandNm = haversineNm(harbour.lat, harbour.lng, water.lat, water.lng);
  const besideNm = haversineNm(shore.lat, shore.lng, water.lat, water.lng);
  return (inlandNm <= TOWN_NM || isPort(harbour)) && besideNm <= inlandNm + BESIDE_NM;
}

/**
 * Returns the stretches of a leg that cross land. Ignores canals, and the stretch between a harbour and the sea, because the coarse
 * coastline has both on land.
 */
export function landOnLeg(start: LatLng, end: LatLng): Stretch[] {
  const isHarbour = ({ from, to }: Stretch) =>
    (from === 0 && isAtHarbour(start, placeOnLeg(start, end, to))) ||
    (to === 1 && isAtHarbour(end, placeOnLeg(start, end, from)));
  const stretches = landStretches(landMask(), start, end).filter((stretch) => !isHarbour(stretch));
  return isThroughCanal(start, end, stretches) ? [] : stretches;
}
