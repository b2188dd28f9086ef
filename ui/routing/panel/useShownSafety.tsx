import { HOUR_MS } from '../../../common/utcTime';
import { shownSafety } from '../departures/judgedDeparture';
import { useJudgingNow } from '../departures/useJudgingNow';
import type { RoutedRoute } from '../isochroneResult';

/** Returns a function that replaces a route's safety score by the one to show, which no danger on the way contradicts. */
export function useShownSafety(): (route: RoutedRoute) => RoutedRoute {
  const judging = useJudgingNow(HOUR_MS);
  return (route) => ({ ...route, safetyScore: shownSafety(route, judging) });
}
