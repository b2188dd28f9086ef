import * as v from 'valibot';
import { type OverlayKey, useOverlays } from '../core/session/overlays';
import { storedValue } from '../core/store/storedValue';
import { SIMULATION_OVERLAY_KEYS, type SimulationScenario } from '../onboard/simulation/simulationScenarios';
import { simulate } from '../onboard/simulation/useSimulatedSignalK';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { showPlace } from './actions';
import { useApp } from './state';

/** What a demonstration changes of the sailor's own, as it was. Kept in storage, should the program end meanwhile. */
const BeforeScenario = v.object({
  overlays: v.record(v.string(), v.boolean()),
  /** Null when no demonstration has put a route in its place. */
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

export const toggleSimulationPanel = () =>
  useApp.setState(({ simulationPanelOpen }) => ({ simulationPanelOpen: !simulationPanelOpen }));

/** The simulated boat takes the real one's place, with the layers and the route that belong to it. */
export function startScenario(scenario: SimulationScenario) {
  const overlays = useOverlays.getState();
  before ??= { overlays: switches((key) => overlays[key]), activeRouteId: null };
  useUserRoutes.getState().deleteSimulationRoutes();
  const scenarioRouteId = createRoute(scenario);
  stored.write(before);

  simulate(scenario);
  useOverlays.setState(switches((key) => scenario.overlays.includes(key)));
  useApp.setState({
    activeScenario: scenario,
    scenarioRouteId,
    instrumentsVisible: true,
  });
  const { lat, lng, zoom } = scenario.center;
  showPlace(lat, lng, zoom);
}

/** Makes the scenario's waypoints the active route. */
function createRoute({ id, simulatedWaypoints: waypoints = [] }: SimulationScenario): string | null {
  if (waypoints.length < 2) return null;
  const { activeRouteId, importRoute } = useUserRoutes.getState();
  if (before) before.activeRouteId ??= activeRouteId;
  const now = Date.now();
  return importRoute(
    `Sim: ${id}`,
    waypoints.map((waypoint, i) => ({ id: `sim-wp-${i}-${now}`, ...waypoint })),
  );
}

export function stopScenario() {
  simulate(null);
  useApp.setState({ activeScenario: null, scenarioRouteId: null });
  putBack();
}

/** After a program that ended during a demonstration. */
export function recoverFromScenario() {
  before = stored.read();
  if (before) putBack();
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
