import { haversineNm, type LatLng, placeOnLeg } from '../sphere';
import { isAlongCanal } from './canals';
import { landStretches } from './landMask';
import { landMask } from './landTest';
import { nearestWater } from './nearestWater';
import { waterMesh } from './waterMesh';

export type Leg = readonly [from: LatLng, to: LatLng];

/** A stretch of a leg, as fractions of its length from 0 to 1. */
export interface Stretch {
  from: number;
  to: number;
}

/** Miles from a waypoint to the nearest water: 0 when it is afloat, null far inland. */
function inlandNm(place: LatLng): number | null {
  const water = nearestWater(waterMesh(), place);
  return water && haversineNm(place.lat, place.lng, water.lat, water.lng);
}

/**
 * Returns the stretches of a leg that cross land. Ignores canals, and the stretch between a harbour and the sea, because the coarse
 * coastline has both on land. The stretch at a harbour may be twice as long as the distance to the nearest water, plus half a mile.
 */
export function landOnLeg(start: LatLng, end: LatLng): Stretch[] {
  const legNm = haversineNm(start.lat, start.lng, end.lat, end.lng);
  const isHarbour = ({ from, to }: Stretch) => {
    const inland = from === 0 ? inlandNm(start) : to === 1 ? inlandNm(end) : null;
    return inland !== null && (to - from) * legNm <= 2 * inland + 0.5;
  };
  const stretches = landStretches(landMask(), start, end).filter((stretch) => !isHarbour(stretch));
  const [first, last] = [stretches[0], stretches.at(-1)];
  const isCanal =
    first && last && isAlongCanal(placeOnLeg(start, end, first.from), placeOnLeg(start, end, last.to));
  return isCanal ? [] : stretches;
}
