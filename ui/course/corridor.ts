import { normalizeAngle180 } from '../../common/angles';
import {
  destinationPointNm,
  initialBearingDeg,
  type LatLng,
  legLengthNm,
  placeOnLeg,
  unwrapPath,
} from '../../common/sphere';

/** Allowed cross-track distance (XTD) near the ends of a route. The corridor is twice as wide. */
const XTD_COASTAL_NM = 0.3;
/** Allowed cross-track distance offshore. */
const XTD_OFFSHORE_NM = 1.5;
/** Length of the coastal part at each end of a route. */
const XTD_COASTAL_ZONE_NM = 20;
const XTD_LEG_SAMPLES = 20;
const CORNER_STEP_DEG = 15;

/** The band in which the boat should stay on one leg. */
export interface CorridorLeg {
  isCoastal: boolean;
  halfWidthNm: number;
  /** Start of the leg. */
  from: LatLng;
  leftEdge: LatLng[];
  rightEdge: LatLng[];
  middle: LatLng;
}

/** The corridor along a route, leg by leg. */
export function corridorOf(waypoints: readonly LatLng[]): CorridorLeg[] {
  /** Distance along the route to each waypoint. */
  const distancesNm = [0];
  for (const [i, to] of waypoints.entries()) {
    const from = waypoints[i - 1];
    if (from) distancesNm.push((distancesNm.at(-1) ?? 0) + legLengthNm(from, to));
  }
  const lengthNm = distancesNm.at(-1) ?? 0;
  return waypoints.slice(1).map((to, i) => {
    const from = waypoints[i] as LatLng;
    const middleNm = ((distancesNm[i] ?? 0) + (distancesNm[i + 1] ?? 0)) / 2;
    const isCoastal = middleNm < XTD_COASTAL_ZONE_NM || lengthNm - middleNm < XTD_COASTAL_ZONE_NM;
    const halfWidthNm = isCoastal ? XTD_COASTAL_NM : XTD_OFFSHORE_NM;
    const bearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    const samples = Array.from({ length: XTD_LEG_SAMPLES + 1 }, (_, part) =>
      placeOnLeg(from, to, part / XTD_LEG_SAMPLES),
    );
    const edgePoint = (centre: LatLng, towardsDeg: number): LatLng => {
      const [lat, lng] = destinationPointNm(centre.lat, centre.lng, towardsDeg, halfWidthNm);
      return { lat, lng };
    };
    const before = waypoints[i - 1];
    /** Change of course at the start of the leg, in degrees; positive to starboard. */
    const turn = before
      ? normalizeAngle180(bearing - initialBearingDeg(before.lat, before.lng, from.lat, from.lng))
      : 0;
    const steps = Math.ceil(Math.abs(turn) / CORNER_STEP_DEG);
    /** The left (-90) or right (90) edge. On the outer side of a corner it begins with an arc, so that there is no gap. */
    const edge = (sideDeg: number) => {
      const isOuter = turn * sideDeg < 0;
      const arc = Array.from({ length: isOuter ? steps : 0 }, (_, step) =>
        edgePoint(from, bearing + sideDeg - turn * (1 - step / steps)),
      );
      return unwrapPath([...arc, ...samples.map((sample) => edgePoint(sample, bearing + sideDeg))]);
    };
    return {
      isCoastal,
      halfWidthNm,
      from,
      leftEdge: edge(-90),
      rightEdge: edge(90),
      middle: placeOnLeg(from, to, 0.5),
    };
  });
}
