import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { MeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import { DANGEROUS_FALL_HPA } from '../../weather/pressure/dangerousFall';
import type { SafetyLimits } from '../isochroneConfig';
import type { WindowReason } from '../reasons';
import { type DepartureVerdict, departureVerdict } from '../verdicts';

/** A forecast that is wrong by a gale now says little of the hours after it, or of the sea around. */
const DOUBTFUL_MS = 12 * HOUR_MS;
const NEAR_NM = 60;

/** Whether the boat measures the weather of this place, as far as anybody knows where she is. */
export const isMeasuredNear = ({ lat, lng }: MeasuredWeather, place: LatLng): boolean =>
  lat === undefined || lng === undefined || haversineNm(lat, lng, place.lat, place.lng) <= NEAR_NM;

/** A verdict on leaving that isn't GO, with its reason. */
type Risk = readonly [verdict: Exclude<DepartureVerdict, 'GO'>, reason: WindowReason];

/**
 * What the measured weather makes of a departure from there in the coming hours, whatever the forecast says; null if it is fair.
 */
export function riskMeasured(measured: MeasuredWeather | null, never: SafetyLimits | null): Risk | null {
  if (!measured) return null;
  const { windKn, fallHpa } = measured;
  const verdict = never && windKn > never.maxWindKts ? 'WAIT' : departureVerdict(100, windKn, 0);
  if (verdict !== 'GO') return [verdict, 'galeMeasured'];
  return fallHpa >= DANGEROUS_FALL_HPA[3] ? ['CAUTION', 'fallMeasured'] : null;
}

/** Whether a departure is so near and soon that what the boat measures counts more than its forecast. */
export const isMeasured = (
  measured: MeasuredWeather | null,
  start: LatLng | undefined,
  departureMs: number,
  nowMs: number,
): measured is MeasuredWeather =>
  measured !== null &&
  start !== undefined &&
  departureMs <= nowMs + DOUBTFUL_MS &&
  isMeasuredNear(measured, start);
