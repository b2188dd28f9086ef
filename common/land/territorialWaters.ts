import type { LatLng } from '../sphere';
import { isLand, nearestCoast } from './landTest';

const TERRITORIAL_WATERS_NM = 12;

/** Whether a position is on land or within twelve miles of it, where a country's names and time zone apply. */
export function isInTerritorialWaters({ lat, lng }: LatLng): boolean {
  return isLand(lat, lng) || nearestCoast(lat, lng, TERRITORIAL_WATERS_NM) !== null;
}
