import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { cycloneRiskOn, useCycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import { shownSafety } from '../departures/rankedDepartures';
import { type RoutedRoute, wayOf } from '../isochroneResult';

/** Returns a function that replaces a route's safety score by the one to show, which no danger on the way contradicts. */
export function useShownSafety(): (route: RoutedRoute) => RoutedRoute {
  const cyclones = useCycloneAdvisories();
  const now = useNow(HOUR_MS);
  return (route) => ({
    ...route,
    safetyScore: shownSafety(route, cycloneRiskOn(wayOf(route), cyclones, now)),
  });
}
