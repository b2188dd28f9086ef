import { normalizeAngle360 } from '../../../common/angles';
import { isLand, landMask } from '../../../common/land/landTest';
import { landStretches } from '../../../common/land/shoresNear';
import { destinationPointNm, type LatLng } from '../../../common/sphere';

/** Limits of each severity, the gravest first: distance of the coast, and angle between its bearing and downwind. */
const SEVERITIES = [
  { severity: 'critical', withinNm: 1, withinDeg: 60 },
  { severity: 'warning', withinNm: 5, withinDeg: 45 },
  { severity: 'info', withinNm: 10, withinDeg: 30 },
] as const;
export type LeeShoreSeverity = (typeof SEVERITIES)[number]['severity'];

const MIN_WIND_KN = 5;
const MAX_COAST_NM = 10;
const MAX_OFF_DOWNWIND_DEG = 60;
/** Step between the bearings that are tested. At a distance of a mile this is 65 metres. */
const STEP_DEG = 2;

/** A coast onto which the wind would drive the boat. */
export interface LeeShore {
  severity: LeeShoreSeverity;
  coast: LatLng;
  coastNm: number;
  /** Degrees true from the boat to the coast. */
  bearing: number;
  /** Angle between the bearing and straight downwind. */
  offDownwind: number;
}

interface LeeShoreInput {
  position: LatLng;
  /** Uncertainty of the position: the coast may be this much nearer. */
  uncertaintyNm?: number;
  wind: { speedKn: number; fromDeg: number };
}

/**
 * The most dangerous coast downwind; null when there is none. "onLand" when the boat's position is on land according to the
 * built-in coastline, which is coarse.
 */
export function leeShoreOf({ position, uncertaintyNm = 0, wind }: LeeShoreInput): LeeShore | 'onLand' | null {
  if (isLand(position.lat, position.lng)) return 'onLand';
  if (wind.speedKn < MIN_WIND_KN) return null;
  let worst: LeeShore | null = null;
  const rankOf = ({ severity }: LeeShore) => SEVERITIES.findIndex((entry) => entry.severity === severity);
  for (let turn = -MAX_OFF_DOWNWIND_DEG; turn <= MAX_OFF_DOWNWIND_DEG; turn += STEP_DEG) {
    const bearing = normalizeAngle360(wind.fromDeg + 180 + turn);
    const [lat, lng] = destinationPointNm(position.lat, position.lng, bearing, MAX_COAST_NM + uncertaintyNm);
    const [land] = landStretches(landMask(), position, { lat, lng });
    if (!land) continue;
    const coastNm = land.from * (MAX_COAST_NM + uncertaintyNm);
    const offDownwind = Math.abs(turn);
    const match = SEVERITIES.find(
      ({ withinNm, withinDeg }) => coastNm - uncertaintyNm <= withinNm && offDownwind <= withinDeg,
    );
    if (!match) continue;
    const [coastLat, coastLng] = destinationPointNm(position.lat, position.lng, bearing, coastNm);
    const coast = { lat: coastLat, lng: coastLng };
    const shore: LeeShore = { severity: match.severity, coast, coastNm, bearing, offDownwind };
    const order = worst ? rankOf(shore) - rankOf(worst) || coastNm - worst.coastNm : -1;
    if (order < 0) worst = shore;
  }
  return worst;
}
