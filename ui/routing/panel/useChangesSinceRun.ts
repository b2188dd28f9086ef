import { activeOf } from '../barriers/barriers';
import { useBarriers } from '../barriers/useBarriers';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { type Change, changesSince, type RunInputs, runInputs } from '../runInputs';
import { useIsochroneRouting } from '../useIsochroneRouting';

/**
 * Lists the changes that make the figures of a routing run doubtful. If there are any, none of its departures is recommended.
 * `isOfRoute` is true if the active route is still the one that was routed.
 */
export function useChangesSinceRun({
  made: inputs,
  isOfRoute,
}: {
  made?: RunInputs;
  isOfRoute: boolean;
}): Change[] {
  const polar = usePolarSelection(activePolar);
  const barriers = useBarriers((s) => s.barriers);
  const limits = useIsochroneRouting((s) => s.config.safetyLimits);
  return [
    ...(isOfRoute ? [] : (['routeChanged'] as const)),
    ...(inputs && polar ? changesSince(inputs, runInputs(polar, activeOf(barriers), limits)) : []),
  ];
}
