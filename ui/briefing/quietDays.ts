import { DAY_MS, utcMs } from '../../common/utcTime';
import type { RouteAlertCheck } from '../ahead/danger/routeDanger';
import type { Passage } from '../routing/passage/simulatePassage';

const MIN_DAYS = 2;
/** Share of the route that counts as all of it, so that a forecast which ends just before the arrival is enough. */
const NEARLY_WHOLE = 0.98;

/** Whether the forecast reaches to the end of the route. */
export const coversWholeRoute = ({ checkedNm }: Pick<RouteAlertCheck, 'checkedNm'>, routeNm: number) =>
  checkedNm >= NEARLY_WHOLE * routeNm;

/** The first and the last of successive quiet days, each as its midnight (UTC). */
export interface QuietDays {
  fromMs: number;
  toMs: number;
}

/**
 * The first run of two or more days, long enough for the passage, on which the weather stays within the sailor's limits
 * everywhere on the route and no cyclone threatens it. Null if there is none, "unknown" if there could be one on days or miles that the
 * forecast lacks.
 */
export function quietDays(
  { departureMs, arrivalMs, distanceNm }: Passage,
  check: RouteAlertCheck,
): QuietDays | null | 'unknown' {
  const { days, knownDays, alerts, cycloneDays } = check;
  if (knownDays.length === 0 || !coversWholeRoute(check, distanceNm)) return 'unknown';
  const isLongEnough = (fromMs: number, toMs: number) =>
    toMs + DAY_MS - Math.max(fromMs, check.fromMs) >= arrivalMs - departureMs;
  const isQuiet = (day: string) =>
    knownDays.includes(day) && ![...alerts, ...cycloneDays].some((threat) => threat.day === day);
  let runStart = 0;
  for (let i = 0; i <= days.length; i++) {
    if (i < days.length && isQuiet(days[i] as string)) continue;
    const run = { fromMs: dayMs(days[runStart]), toMs: dayMs(days[i - 1]) };
    if (i - runStart >= MIN_DAYS && isLongEnough(run.fromMs, run.toMs)) return run;
    runStart = i + 1;
  }
  return days.length > knownDays.length ? 'unknown' : null;
}

const dayMs = (day = '') => utcMs(`${day}T00:00`);
