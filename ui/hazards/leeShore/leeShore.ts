import { normalizeAngle360 } from '../../../common/angles';
import { landStretches } from '../../../common/land/landMask';
import { isLand, landMask } from '../../../common/land/landTest';
import { destinationPointNm, type LatLng } from '../../../common/sphere';

/** The gravest first: it holds for a coast so near, and so close to straight downwind. */
const SEVERITIES = [
  { severity: 'critical', withinNm: 1, withinDeg: 60 },
  { severity: 'warning', withinNm: 5, withinDeg: 45 },
  { severity: 'info', withinNm: 10, withinDeg: 30 },
] as const;
export type LeeShoreSeverity = (typeof SEVERITIES)[number]['severity'];

const LEAST_WIND_KN = 5;
const FARTHEST_NM = 10;
const WIDEST_DEG = 60;
/** Between two looks: a mile off, they are 60 yards apart. */
const STEP_DEG = 2;

export interface LeeShore {
  severity: LeeShoreSeverity;
  coast: LatLng;
  coastNm: number;
  /** Degrees true from the boat to the coast. */
  bearing: number;
  /** Degrees between that and straight downwind. */
  offDownwind: number;
}

interface Question {
  at: LatLng;
  /** The boat may be so much nearer to the coast than it is reckoned to be. */
  doubtNm?: number;
  wind: { speedKn: number; fromDeg: number };
}

/** The coast that the wind would drive the boat onto soonest; "onLand" where the built-in coast is too coarse to say. */
export function leeShoreOf({ at, doubtNm = 0, wind }: Question): LeeShore | 'onLand' | null {
  if (isLand(at.lat, at.lng)) return 'onLand';
  if (wind.speedKn < LEAST_WIND_KN) return null;
  let worst: LeeShore | null = null;
  const rankOf = ({ severity }: LeeShore) => SEVERITIES.findIndex((one) => one.severity === severity);
  for (let turn = -WIDEST_DEG; turn <= WIDEST_DEG; turn += STEP_DEG) {
    const bearing = normalizeAngle360(wind.fromDeg + 180 + turn);
    const [lat, lng] = destinationPointNm(at.lat, at.lng, bearing, FARTHEST_NM + doubtNm);
    const [land] = landStretches(landMask(), at, { lat, lng });
    if (!land) continue;
    const coastNm = land.from * (FARTHEST_NM + doubtNm);
    const offDownwind = Math.abs(turn);
    const found = SEVERITIES.find(
      ({ withinNm, withinDeg }) => coastNm - doubtNm <= withinNm && offDownwind <= withinDeg,
    );
    if (!found) continue;
    const [coastLat, coastLng] = destinationPointNm(at.lat, at.lng, bearing, coastNm);
    const coast = { lat: coastLat, lng: coastLng };
    const shore: LeeShore = { severity: found.severity, coast, coastNm, bearing, offDownwind };
    const graver = worst ? rankOf(shore) - rankOf(worst) || coastNm - worst.coastNm : -1;
    if (graver < 0) worst = shore;
  }
  return worst;
}
