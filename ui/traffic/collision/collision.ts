import { degToRad, directionOf } from '../../../common/angles';
import { foldLongitude, type LatLng, longitudeDifference } from '../../../common/sphere';

/** A vessel under way, with its course over ground in degrees true and its speed over ground in knots. */
export interface Moving extends LatLng {
  cog: number;
  sog: number;
}

/** The closest point of approach (CPA) of two vessels, and where they are now. */
export interface CpaResult {
  /** Distance at the closest approach, in miles. */
  cpa: number;
  /** Minutes until the closest approach; 0 when it is past. */
  tcpa: number;
  /** The other vessel's position at the closest approach. */
  cpaLat: number;
  cpaLng: number;
  /** Its bearing from the boat at that time, in degrees true. */
  cpaBearing: number;
  /** Present distance of the ship. */
  rangeNm: number;
  /** Present bearing of the ship. */
  bearing: number;
  /** Range rate: how fast the distance grows, in knots. Negative while they come closer. */
  openingKn: number;
  /** Speed of the ship as seen from the boat: nearly 0 for one that sails alongside. */
  relativeKn: number;
}

export const CPA_DANGER_NM = 0.5;
export const CPA_WARNING_NM = 1;

export const cpaColor = (cpaNm: number) =>
  cpaNm < CPA_DANGER_NM ? '#ef4444' : cpaNm < CPA_WARNING_NM ? '#f59e0b' : '#22c55e';

/** The offset between two positions in miles, on a plane around the first. */
function offsetNm(from: LatLng, to: LatLng): [east: number, north: number] {
  const milesADegree = 60 * Math.cos(degToRad(from.lat));
  return [longitudeDifference(from.lng, to.lng) * milesADegree, (to.lat - from.lat) * 60];
}

/** Velocity in miles a minute. */
const velocity = ({ cog, sog }: Moving): [east: number, north: number] => [
  (sog / 60) * Math.sin(degToRad(cog)),
  (sog / 60) * Math.cos(degToRad(cog)),
];

/** The closest approach of two vessels when both hold course and speed. */
export function computeCpaTcpa(ownShip: Moving, target: Moving): CpaResult {
  const [dx, dy] = offsetNm(ownShip, target);
  const [ownEast, ownNorth] = velocity(ownShip);
  const [east, north] = velocity(target);
  const vx = east - ownEast;
  const vy = north - ownNorth;
  const speedSquared = vx * vx + vy * vy;
  const tcpa = speedSquared < 1e-10 ? 0 : Math.max(0, -(dx * vx + dy * vy) / speedSquared);
  const cpaEast = dx + vx * tcpa;
  const cpaNorth = dy + vy * tcpa;
  const rangeNm = Math.hypot(dx, dy);
  return {
    cpa: Math.hypot(cpaEast, cpaNorth),
    tcpa,
    cpaLat: target.lat + (north * tcpa) / 60,
    cpaLng: foldLongitude(target.lng + (east * tcpa) / (60 * Math.cos(degToRad(ownShip.lat)))),
    cpaBearing: directionOf(cpaEast, cpaNorth),
    rangeNm,
    bearing: directionOf(dx, dy),
    openingKn: rangeNm > 0 ? (60 * (dx * vx + dy * vy)) / rangeNm : 0,
    relativeKn: 60 * Math.sqrt(speedSquared),
  };
}
