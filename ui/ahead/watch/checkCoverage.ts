import { DAY_MS } from '../../../common/utcTime';
import { forecastEndMs } from '../../routing/passage/forecastOnTheWay';
import type { RouteFindings } from '../danger/useRouteWatch';

/** Until when the forecast knows the way, where she arrives only later. */
export const endsEarlyMs = ({
  passage,
  checkedAt,
  isTooEarly,
}: Pick<RouteFindings, 'passage' | 'checkedAt' | 'isTooEarly'>): number | null =>
  !isTooEarly && passage.arrivalMs > forecastEndMs(checkedAt) ? forecastEndMs(checkedAt) : null;

const ARRIVED_NM = 1;

/** She lies at the end of her route, which stays the active one. */
export const hasArrived = ({
  isUnderWay,
  passage,
}: {
  isUnderWay: boolean;
  passage: Pick<RouteFindings['passage'], 'distanceNm'>;
}): boolean => isUnderWay && passage.distanceNm < ARRIVED_NM;

/** Whether the check has judged every place ahead in a forecast of today: only then can it clear the way. */
export const isFullyChecked = (findings: RouteFindings, nowMs: number): boolean =>
  !findings.isTooEarly &&
  findings.unknown.length === 0 &&
  endsEarlyMs(findings) === null &&
  nowMs - findings.checkedAt < DAY_MS;
