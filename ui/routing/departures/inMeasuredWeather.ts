import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { MeasuredWeather } from '../../onboard/instruments/useMeasuredWeather';
import { DANGEROUS_FALL_HPA } from '../../weather/pressure/dangerousFall';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import { type DepartureVerdict, departureVerdict } from '../verdicts';

/** A forecast that is wrong by a gale now says little of the hours after it, or of the sea around. */
const DOUBTFUL_MS = 12 * HOUR_MS;
const NEAR_NM = 60;

const SEVERITY: Record<DepartureVerdict, number> = { GO: 0, CAUTION: 1, WAIT: 2 };

/** Whether the boat measures the weather of this place. */
export const isMeasuredNear = (measured: MeasuredWeather, { lat, lng }: LatLng): boolean =>
  haversineNm(measured.lat, measured.lng, lat, lng) <= NEAR_NM;

/** Whether the measured weather speaks against leaving in a fair forecast. */
export const isMeasuredBad = (measured: MeasuredWeather | null): boolean =>
  measured !== null && (measured.galeKn > 0 || measured.fallHpa >= DANGEROUS_FALL_HPA[3]);

/**
 * Judges a departure by the weather that the boat measures, if that is worse than its forecast. Else the forecast would say GO to a
 * crew that lies in the gale, or whose barometer announces one.
 */
export function inMeasuredWeather<Window extends IsochroneDepartureWindow>(
  window: Window,
  start: LatLng | undefined,
  measured: MeasuredWeather | null,
  nowMs: number,
): Window {
  if (!measured || !isMeasuredBad(measured) || !start || window.departureTime.getTime() > nowMs + DOUBTFUL_MS)
    return window;
  if (!isMeasuredNear(measured, start)) return window;
  const verdict = departureVerdict(100, measured.galeKn, 0);
  if (SEVERITY[verdict] > SEVERITY[window.verdict]) return { ...window, verdict, reason: 'galeMeasured' };
  return window.verdict === 'GO' ? { ...window, verdict: 'CAUTION', reason: 'fallMeasured' } : window;
}
