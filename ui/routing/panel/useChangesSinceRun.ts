import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activeOf } from '../barriers/barriers';
import { useBarriers } from '../barriers/useBarriers';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { type Change, changesSince, type RunInputs, runInputs } from '../runInputs';
import { beginsElsewhere, isResultOf, type StopsOfPassage } from '../stops';
import { useIsochroneRouting } from '../useIsochroneRouting';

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
  return [
    ...(run && isResultOf(run, waypoints) ? [] : (['routeChanged'] as const)),
    ...(run && beginsElsewhere(run, berth) ? (['boatMoved'] as const) : []),
    ...(run?.made && polar ? changesSince(run.made, runInputs(polar, activeOf(barriers), limits)) : []),
  ];
}
