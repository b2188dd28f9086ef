import { normalizeAngle180 } from '../../common/angles';
import {
  destinationPointNm,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  placeOnLeg,
  unwrapPath,
} from '../../common/sphere';

/** Half the width of the corridor near the ends of a route, and offshore. */
const XTD_COASTAL_NM = 0.3;
const XTD_OFFSHORE_NM = 1.5;
const XTD_COASTAL_ZONE_NM = 20;
const XTD_LEG_SAMPLES = 20;
const CORNER_STEP_DEG = 15;

export interface CorridorLeg {
  isCoastal: boolean;
  halfWidthNm: number;
  from: LatLng;
  left: LatLng[];
  right: LatLng[];
  middle: LatLng;
}

/** The band in which the boat should stay on each leg. */
export function corridorOf(waypoints: readonly LatLng[]): CorridorLeg[] {
  const reached = [0];
  for (const [i, to] of waypoints.entries()) {
    const from = waypoints[i - 1];
    if (from) reached.push((reached.at(-1) ?? 0) + haversineNm(from.lat, from.lng, to.lat, to.lng));
  }
  const length = reached.at(-1) ?? 0;
  return waypoints.slice(1).map((to, i) => {
    const from = waypoints[i] as LatLng;
    const middleNm = ((reached[i] ?? 0) + (reached[i + 1] ?? 0)) / 2;
    const isCoastal = middleNm < XTD_COASTAL_ZONE_NM || length - middleNm < XTD_COASTAL_ZONE_NM;
    const halfWidthNm = isCoastal ? XTD_COASTAL_NM : XTD_OFFSHORE_NM;
    const bearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    const samples = Array.from({ length: XTD_LEG_SAMPLES + 1 }, (_, part) =>
      placeOnLeg(from, to, part / XTD_LEG_SAMPLES),
    );
    const aside = (at: LatLng, towards: number): LatLng => {
      const [lat, lng] = destinationPointNm(at.lat, at.lng, towards, halfWidthNm);
      return { lat, lng };
    };
    // Round the outer side of a corner the edge follows an arc, so that the band has no gap there.
    const before = waypoints[i - 1];
    const turn = before
      ? normalizeAngle180(bearing - initialBearingDeg(before.lat, before.lng, from.lat, from.lng))
      : 0;
    const steps = Math.ceil(Math.abs(turn) / CORNER_STEP_DEG);
    const edge = (side: number) => {
      const isOuter = turn * side < 0;
      const arc = Array.from({ length: isOuter ? steps : 0 }, (_, step) =>
        aside(from, bearing + side - turn * (1 - step / steps)),
      );
      return unwrapPath([...arc, ...samples.map((at) => aside(at, bearing + side))]);
    };
    return {
      isCoastal,
      halfWidthNm,
      from,
      left: edge(-90),
      right: edge(90),
      middle: placeOnLeg(from, to, 0.5),
    };
  });
}
