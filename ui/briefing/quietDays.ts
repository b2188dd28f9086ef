import { DAY_MS, utcMs } from '../../common/utcTime';
import type { RouteAlertCheck } from '../ahead/danger/routeDanger';
import type { Passage } from '../routing/passage/reckonPassage';

/** A shorter run of quiet days is no window. */
const MIN_DAYS = 2;
/** The last mile can lie between two hours of the forecast. */
const NEARLY_ALL = 0.98;

/** Whether the forecast reaches as far as the boat goes. */
export const looksAtAll = ({ checkedNm }: Pick<RouteAlertCheck, 'checkedNm'>, routeNm: number) =>
  checkedNm >= NEARLY_ALL * routeNm;

export interface QuietDays {
  fromMs: number;
  toMs: number;
}

/**
 * The first days in a row, long enough for the passage, on which nothing anywhere on the way reaches the sailor's limits.
 * "unknown" where the forecast doesn't know all of the way.
 */
export function quietDays(
  { departureMs, arrivalMs, distanceNm }: Passage,
  check: RouteAlertCheck,
): QuietDays | null | 'unknown' {
  const { days, knownDays, alerts } = check;
  if (knownDays.length === 0 || !looksAtAll(check, distanceNm)) return 'unknown';
  const isLongEnough = (fromMs: number, toMs: number) =>
    toMs + DAY_MS - Math.max(fromMs, check.fromMs) >= arrivalMs - departureMs;
  const isQuiet = (day: string) => knownDays.includes(day) && !alerts.some((alert) => alert.day === day);
  let from = 0;
  for (let i = 0; i <= days.length; i++) {
    if (i < days.length && isQuiet(days[i] as string)) continue;
    const found = { fromMs: dayMs(days[from]), toMs: dayMs(days[i - 1]) };
    if (i - from >= MIN_DAYS && isLongEnough(found.fromMs, found.toMs)) return found;
    from = i + 1;
  }
  return days.length > knownDays.length ? 'unknown' : null;
}

const dayMs = (day = '') => utcMs(`${day}T00:00`);
