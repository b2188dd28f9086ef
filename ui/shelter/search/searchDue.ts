import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { RouteForecastAlert } from '../../ahead/danger/routeDanger';

/** The danger and the position that the last search was made for. */
export interface LastSearch {
  from: LatLng;
  alert: RouteForecastAlert | null;
  atMs: number;
}

const MOVED_NM = 0.5;
const REPEAT_MS = HOUR_MS / 6;

/** Whether two forecasts show the same danger. */
const isSameDanger = (a: RouteForecastAlert | null, b: RouteForecastAlert | null) =>
  a && b
    ? a.severity === b.severity &&
      a.waypointIndex === b.waypointIndex &&
      Math.abs(a.timeMs - b.timeMs) < 2 * HOUR_MS
    : a === b;

/** Whether a new search is due: for another danger, after half a mile, or after ten minutes: new weather changes the ranking. */
export const isSearchDue = (
  last: LastSearch | null,
  from: LatLng,
  alert: RouteForecastAlert | null,
  nowMs: number,
): boolean =>
  !last ||
  !isSameDanger(last.alert, alert) ||
  haversineNm(last.from.lat, last.from.lng, from.lat, from.lng) >= MOVED_NM ||
  Math.abs(nowMs - last.atMs) >= REPEAT_MS;
