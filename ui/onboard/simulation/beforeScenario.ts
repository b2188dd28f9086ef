import * as v from 'valibot';
import { onChangeOf } from '../../core/kit/reportFaults';
import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';
import { useOverlays } from '../../core/session/overlays';
import { storedValue } from '../../core/store/storedValue';
import type { UserRoute } from '../../planning/routes/userRoute';
import { activeRoute, isSimulationRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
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

/** The route of the real boat, also while a demonstration shows one of its own. */
export function ownActiveRoute(): UserRoute | null {
  const state = useUserRoutes.getState();
  const route = activeRoute({ ...state, activeRouteId: before?.activeRouteId ?? state.activeRouteId });
  return route && !isSimulationRoute(route) ? route : null;
}

/** Also stored, in case the program ends during the demonstration. */
export function rememberBefore(own: BeforeScenario) {
  before = own;
  stored.write(own);
}

export function stopScenario() {
  useSimulatedSignalK.setState({ scenario: null, data: null });
  putBack();
}

const stopRunning = () => {
  if (isSimulated(useSimulatedSignalK.getState())) stopScenario();
};

/**
 * Restores what was stored when the program ended during a demonstration, and stops a running one when another window
 * begins to watch over the real boat. Returns the clean-up.
 */
export function openScenarios(): () => void {
  before = stored.read();
  putBack();
  const unfollow = onChangeOf(useActiveWatches, (watches) => firstActiveWatch(watches) && stopRunning());
  return () => {
    unfollow();
    stopRunning();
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
