import { haversineNm } from '../../../common/sphere';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activeOf } from '../barriers/barriers';
import { useBarriers } from '../barriers/useBarriers';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { type Change, changesSince, type RunInputs, runInputs } from '../runInputs';
import { isResultOf, type StopsOfPassage } from '../stops';
import { useIsochroneRouting } from '../useIsochroneRouting';

/** Farther from where a passage begins, the boat lies at another place. */
const SAME_BERTH_NM = 2;

/**
 * Lists the changes that make the figures of a routing run, or of a comparison of departures, doubtful. If there are any, none of its
 * departures is recommended.
 */
export function useChangesSinceRun(run: (StopsOfPassage & { made?: RunInputs }) | null): Change[] {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints) ?? [];
  const berth = useUserRoutes((s) => activeRoute(s)?.progress?.berth);
  const polar = usePolarSelection(activePolar);
  const barriers = useBarriers((s) => s.barriers);
  const limits = useIsochroneRouting((s) => s.config.safetyLimits);
  const [start] = run?.stops ?? [];
  const isElsewhere =
    berth && start && haversineNm(start.lat, start.lng, berth.lat, berth.lng) > SAME_BERTH_NM;
  return [
    ...(run && isResultOf(run, waypoints) ? [] : (['routeChanged'] as const)),
    ...(isElsewhere ? (['boatMoved'] as const) : []),
    ...(run?.made && polar ? changesSince(run.made, runInputs(polar, activeOf(barriers), limits)) : []),
  ];
}
