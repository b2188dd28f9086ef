import type { LatLng } from '../sphere';
import { isLand, nearestCoast } from './landTest';

const TERRITORIAL_WATERS_NM = 12;

/** On land or within twelve miles of it: a country's places and clocks reach that far. */
export function isInTerritorialWaters({ lat, lng }: LatLng): boolean {
  return isLand(lat, lng) || nearestCoast(lat, lng, TERRITORIAL_WATERS_NM) !== null;
}
