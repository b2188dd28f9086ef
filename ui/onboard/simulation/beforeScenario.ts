import * as v from 'valibot';
import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';
import { useOverlays } from '../../core/session/overlays';
import { returnTo } from '../../core/session/useFlyTo';
import { storedValue } from '../../core/store/storedValue';
import type { UserRoute } from '../../planning/routes/userRoute';
import { activeRoute, isSimulationRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { isSimulated, useSimulatedSignalK } from './useSimulatedSignalK';

/** The sailor's layer switches and active route before a demonstration. */
const BeforeScenario = v.object({
  overlays: v.record(v.string(), v.boolean()),
  /** Null when the demonstration has not replaced the active route. */
  activeRouteId: v.nullable(v.string()),
  /** Where the chart was. Absent in the records of earlier versions. */
  chart: v.optional(v.object({ lat: v.number(), lng: v.number(), zoom: v.number() })),
});

type BeforeScenario = v.InferOutput<typeof BeforeScenario>;

const storedBefore = storedValue<BeforeScenario | null>(
  'brivanta-before-simulation',
  v.nullable(BeforeScenario),
  null,
);

const useBefore = create<{ before: BeforeScenario | null }>()(() => ({ before: null }));

/** The state to restore after the running demonstration; null while none runs. */
export const beforeScenario = () => useBefore.getState().before;

/** The active route of the real boat. During a demonstration, the one that is restored afterwards. */
export function ownActiveRoute(): UserRoute | null {
  const state = useUserRoutes.getState();
  const activeRouteId = beforeScenario()?.activeRouteId ?? state.activeRouteId;
  const route = activeRoute({ ...state, activeRouteId });
  return route && !isSimulationRoute(route) ? route : null;
}

/** Remembers the state to restore. It is also stored, in case the program ends during the demonstration. */
export function rememberBefore(before: BeforeScenario) {
  useBefore.setState({ before });
  storedBefore.write(before);
}

/** Ends the demonstration and restores the sailor's layers and route. */
export function stopScenario() {
  useSimulatedSignalK.setState({ scenario: null, data: null });
  restore();
}

const stopRunning = () => {
  if (isSimulated(useSimulatedSignalK.getState())) stopScenario();
};

/**
 * Restores the stored state if the program ended during a demonstration. Stops a running demonstration when a watch over the
 * real boat, such as the anchor alarm, is switched on, which can happen in another window. Returns the clean-up.
 */
export function openScenarios(): () => void {
  useBefore.setState({ before: storedBefore.read() });
  restore();
  const unsubscribe = onChangeOf(useActiveWatches, (watches) => {
    if (firstActiveWatch(watches)) stopRunning();
  });
  return () => {
    unsubscribe();
    stopRunning();
  };
}

function restore() {
  const before = beforeScenario();
  if (!before) return;
  const { deleteSimulationRoutes, setActiveRouteId } = useUserRoutes.getState();
  deleteSimulationRoutes();
  if (before.activeRouteId) setActiveRouteId(before.activeRouteId);
  useOverlays.setState(before.overlays);
  if (before.chart) returnTo(before.chart);
  useBefore.setState({ before: null });
  storedBefore.remove();
}
