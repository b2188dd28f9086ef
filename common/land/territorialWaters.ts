import type { LatLng } from '../sphere';
import { clearanceNm } from './clearance';
import { isLand, isLandReady, landMask } from './landTest';

const TERRITORIAL_WATERS_NM = 12;

/** Whether a position is on land or within some miles of it. */
const isWithin = ({ lat, lng }: LatLng, nm: number) =>
  isLand(lat, lng) || clearanceNm(landMask(), lat, lng, lat, lng, nm) < nm;

/** Whether a position is on land or within twelve miles of it, where a country's names and time zone apply. */
export const isInTerritorialWaters = (position: LatLng): boolean => isWithin(position, TERRITORIAL_WATERS_NM);

/** Whether any part of a circle may be in territorial waters. */
export const reachesTerritorialWaters = (centre: LatLng, radiusNm: number): boolean =>
  isWithin(centre, TERRITORIAL_WATERS_NM + radiusNm);

/** Whether a position is in territorial waters, or may be because the land isn't loaded yet. */
export const mayBeInshore = (position: LatLng): boolean => !isLandReady() || isInTerritorialWaters(position);
