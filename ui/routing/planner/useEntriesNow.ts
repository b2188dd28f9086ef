import type { LatLng } from '../../../common/sphere';
import { useDeparturesNow } from '../departures/useDeparturesNow';
import { hasStops } from '../isochroneResult';
import { useChanges } from '../panel/useChanges';
import type { DeparturePlan } from './departurePlan';

/** The departures of a plan as they are to be judged now, and what has changed since it was made. */
export function useEntriesNow(plan: DeparturePlan | null, waypoints: readonly LatLng[]) {
  const isOfRoute = plan !== null && hasStops(waypoints, plan.stops);
  const changes = useChanges({ made: plan?.made, isOfRoute });
  const entries = useDeparturesNow({
    ...plan,
    windows: plan?.entries,
    computedAt: plan?.computedAt ?? 0,
    isChanged: changes.length > 0,
  });
  return { entries, changes };
}
