import { DAY_MS } from '../../../common/utcTime';
import { forecastEndMs } from '../../routing/passage/forecastOnTheWay';
import { isPlaceUncertain } from '../../routing/passage/wayAhead';
import type { RouteFindings } from '../danger/useRouteWatch';

/** The end of the forecast, if the boat leaves before it and arrives after it; else null. */
export const endsEarlyMs = ({
  passage,
  checkedAt,
  isTooEarly,
}: Pick<RouteFindings, 'passage' | 'checkedAt' | 'isTooEarly'>): number | null =>
  !isTooEarly && passage.arrivalMs > forecastEndMs(checkedAt, passage)
    ? forecastEndMs(checkedAt, passage)
    : null;

/**
 * Whether every hour up to the arrival was judged in a forecast less than a day old, from where the boat is. Only then can the passage count as clear.
 */
export const isFullyChecked = (findings: RouteFindings, nowMs: number): boolean =>
  !findings.isTooEarly &&
  findings.unknown.length === 0 &&
  endsEarlyMs(findings) === null &&
  !isPlaceUncertain(findings.passage, nowMs) &&
  nowMs - findings.checkedAt < DAY_MS;
