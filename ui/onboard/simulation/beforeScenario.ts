import * as v from 'valibot';
import { useOverlays } from '../../core/session/overlays';
import { storedValue } from '../../core/store/storedValue';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { isSimulated, useSimulatedSignalK } from './useSimulatedSignalK';

/** The sailor's switches and active route from before a demonstration. */
const BeforeScenario = v.object({
  overlays: v.record(v.string(), v.boolean()),
  /** Null when the demonstration has not replaced the active route. */
  activeRouteId: v.nullable(v.string()),
});

type BeforeScenario = v.InferOutput<typeof BeforeScenario>;

const stored = storedValue<BeforeScenario | null>(
  'brivanta-before-simulation',
  v.nullable(BeforeScenario),
  null,
);

let before: BeforeScenario | null = null;

/** Null while no demonstration runs. */
export const beforeScenario = () => before;

/** Also stored, in case the program ends during the demonstration. */
export function rememberBefore(own: BeforeScenario) {
  before = own;
  stored.write(own);
}

export function stopScenario() {
  useSimulatedSignalK.setState({ scenario: null, data: null });
  putBack();
}

/** Puts back what was stored when the program ended during a demonstration. The answer stops a running one. */
export function openScenarios(): () => void {
  before = stored.read();
  putBack();
  return () => {
    if (isSimulated(useSimulatedSignalK.getState())) stopScenario();
  };
}

function putBack() {
  if (!before) return;
  const { deleteSimulationRoutes, setActiveRouteId } = useUserRoutes.getState();
  deleteSimulationRoutes();
  if (before.activeRouteId) setActiveRouteId(before.activeRouteId);
  useOverlays.setState(before.overlays);
  before = null;
  stored.remove();
}
