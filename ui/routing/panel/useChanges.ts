import { activeOf } from '../barriers/barriers';
import { useBarriers } from '../barriers/useBarriers';
import { type Change, changesSince, type MadeFor, madeFor } from '../madeFor';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { useIsochroneRouting } from '../useIsochroneRouting';

/** What has changed since a run: with any of it, its figures recommend nothing. */
export function useChanges({ made, isOfRoute }: { made?: MadeFor; isOfRoute: boolean }): Change[] {
  const polar = usePolarSelection(activePolar);
  const barriers = useBarriers((s) => s.barriers);
  const limits = useIsochroneRouting((s) => s.config.safetyLimits);
  return [
    ...(isOfRoute ? [] : (['routeChanged'] as const)),
    ...(made && polar ? changesSince(made, madeFor(polar, activeOf(barriers), limits)) : []),
  ];
}
