import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { MeasuredGale } from '../../onboard/instruments/useMeasuredGale';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import { type DepartureVerdict, departureVerdict } from '../verdicts';

/** A forecast that is wrong by a gale now says little of the hours after it, or of the sea around. */
const DOUBTFUL_MS = 12 * HOUR_MS;
const NEAR_NM = 60;

const SEVERITY: Record<DepartureVerdict, number> = { GO: 0, CAUTION: 1, WAIT: 2 };

/**
 * Judges a departure by the wind that the boat measures, if that is worse than its forecast. Else the forecast would say GO to a crew
 * that lies in the gale.
 */
export function inMeasuredGale<Window extends IsochroneDepartureWindow>(
  window: Window,
  start: LatLng | undefined,
  gale: MeasuredGale | null | undefined,
  nowMs: number,
): Window {
  if (!gale || !start || window.departureTime.getTime() > nowMs + DOUBTFUL_MS) return window;
  if (haversineNm(gale.lat, gale.lng, start.lat, start.lng) > NEAR_NM) return window;
  const verdict = departureVerdict(100, gale.knots, 0);
  return SEVERITY[verdict] > SEVERITY[window.verdict]
    ? { ...window, verdict, reason: 'galeMeasured' }
    : window;
}
