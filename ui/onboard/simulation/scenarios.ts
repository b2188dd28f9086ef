import * as v from 'valibot';
import { type OverlayKey, useOverlays } from '../../core/session/overlays';
import { showPlace } from '../../core/session/useFlyTo';
import { storedValue } from '../../core/store/storedValue';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useInstrumentBar } from '../instruments/useInstrumentBar';
import { SIMULATION_OVERLAY_KEYS, type SimulationScenario } from './simulationScenarios';
import { isSimulated, simulate, useSimulatedSignalK } from './useSimulatedSignalK';

/** The sailor's switches and active route from before a demonstration. Stored, in case the program ends during it. */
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

const switches = (on: (key: OverlayKey) => boolean) =>
  Object.fromEntries(SIMULATION_OVERLAY_KEYS.map((key) => [key, on(key)]));

/** The simulated boat takes the real one's place, with the layers and the route that belong to it. */
export function startScenario(scenario: SimulationScenario) {
  const overlays = useOverlays.getState();
  before ??= { overlays: switches((key) => overlays[key]), activeRouteId: null };
  useUserRoutes.getState().deleteSimulationRoutes();
  createRoute(scenario);
  stored.write(before);

  simulate(scenario);
  useOverlays.setState(switches((key) => scenario.overlays.includes(key)));
  useInstrumentBar.setState({ isOpen: true });
  const { lat, lng, zoom } = scenario.center;
  showPlace(lat, lng, zoom);
}

/** Makes the scenario's waypoints the active route. */
function createRoute({ id, simulatedWaypoints: waypoints = [] }: SimulationScenario) {
  if (waypoints.length < 2) return;
  const { activeRouteId, importRoute } = useUserRoutes.getState();
  if (before) before.activeRouteId ??= activeRouteId;
  const now = Date.now();
  importRoute(
    `Sim: ${id}`,
    waypoints.map((waypoint, i) => ({ id: `sim-wp-${i}-${now}`, ...waypoint })),
  );
}

export function stopScenario() {
  simulate(null);
  putBack();
}

/** Puts back what was stored when the program ended during a demonstration. The answer stops a running one. */
export function openScenarios(): () => void {
  before = stored.read();
  if (before) putBack();
  return () => {
    if (isSimulated(useSimulatedSignalK.getState())) stopScenario();
  };
}

function putBack() {
  const { deleteSimulationRoutes, setActiveRouteId } = useUserRoutes.getState();
  deleteSimulationRoutes();
  if (before?.activeRouteId) setActiveRouteId(before.activeRouteId);
  const known = before?.overlays;
  if (known) useOverlays.setState(known);
  before = null;
  stored.remove();
}
