import { degToRad, directionOf } from '../../../common/angles';
import { foldLongitude, type LatLng, longitudeDifference } from '../../../common/sphere';

/** A vessel under way: degrees true and knots. */
export interface Moving extends LatLng {
  cog: number;
  sog: number;
}

export interface CpaResult {
  /** Miles between the two when they are closest. */
  cpa: number;
  /** Minutes until then; 0 when that is past. */
  tcpa: number;
  /** Where the other one will be then. */
  cpaLat: number;
  cpaLng: number;
  /** Where it will lie from the boat then, in degrees true. */
  cpaBearing: number;
  /** Miles and degrees true to it now. */
  rangeNm: number;
  bearing: number;
  /** How fast the distance grows, in knots; below 0 they come closer. */
  openingKn: number;
}

export const CPA_DANGER_NM = 0.5;
export const CPA_WARNING_NM = 1;

export const cpaColor = (cpaNm: number) =>
  cpaNm < CPA_DANGER_NM ? '#ef4444' : cpaNm < CPA_WARNING_NM ? '#f59e0b' : '#22c55e';

/** Miles east and north from one to the other, on a flat chart around the first. */
function offsetNm(from: LatLng, to: LatLng): [east: number, north: number] {
  const milesADegree = 60 * Math.cos(degToRad(from.lat));
  return [longitudeDifference(from.lng, to.lng) * milesADegree, (to.lat - from.lat) * 60];
}

/** Miles a minute, east and north. */
const velocity = ({ cog, sog }: Moving): [number, number] => [
  (sog / 60) * Math.sin(degToRad(cog)),
  (sog / 60) * Math.cos(degToRad(cog)),
];

/** How close two vessels come when both hold course and speed. */
export function computeCpaTcpa(own: Moving, target: Moving): CpaResult {
  const [dx, dy] = offsetNm(own, target);
  const [[ownEast, ownNorth], [east, north]] = [velocity(own), velocity(target)];
  const [vx, vy] = [east - ownEast, north - ownNorth];
  const squared = vx * vx + vy * vy;
  const tcpa = squared < 1e-10 ? 0 : Math.max(0, -(dx * vx + dy * vy) / squared);
  const [cpaEast, cpaNorth] = [dx + vx * tcpa, dy + vy * tcpa];
  const rangeNm = Math.hypot(dx, dy);
  return {
    cpa: Math.hypot(cpaEast, cpaNorth),
    tcpa,
    cpaLat: target.lat + (north * tcpa) / 60,
    cpaLng: foldLongitude(target.lng + (east * tcpa) / (60 * Math.cos(degToRad(own.lat)))),
    cpaBearing: directionOf(cpaEast, cpaNorth),
    rangeNm,
    bearing: directionOf(dx, dy),
    openingKn: rangeNm > 0 ? (60 * (dx * vx + dy * vy)) / rangeNm : 0,
  };
}
