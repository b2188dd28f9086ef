import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';
import { type OverlayKey, useOverlays } from '../../core/session/overlays';
import { showPlace } from '../../core/session/useFlyTo';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useInstrumentBar } from '../instruments/useInstrumentBar';
import { useFollowBoat } from '../ship/useFollowBoat';
import { beforeScenario, rememberBefore } from './beforeScenario';
import { simulate } from './simulate';
import { SIMULATION_OVERLAY_KEYS, type SimulationScenario } from './simulationScenarios';

const switches = (on: (key: OverlayKey) => boolean) =>
  Object.fromEntries(SIMULATION_OVERLAY_KEYS.map((key) => [key, on(key)]));

/**
 * The simulated boat takes the real one's place, with the layers and the route that belong to it. Not while something
 * watches over the real one.
 */
export function startScenario(scenario: SimulationScenario) {
  if (firstActiveWatch(useActiveWatches.getState())) return;
  const { activeRouteId, deleteSimulationRoutes, importRoute } = useUserRoutes.getState();
  const overlays = useOverlays.getState();
  const { simulatedWaypoints: waypoints = [] } = scenario;
  const hasRoute = waypoints.length > 1;
  // What an earlier demonstration has replaced is still to be put back.
  const before = beforeScenario() ?? { overlays: switches((key) => overlays[key]), activeRouteId: null };
  rememberBefore({ ...before, activeRouteId: before.activeRouteId ?? (hasRoute ? activeRouteId : null) });

  deleteSimulationRoutes();
  if (hasRoute) {
    const now = Date.now();
    importRoute(
      `Sim: ${scenario.id}`,
      waypoints.map((waypoint, i) => ({ id: `sim-wp-${i}-${now}`, ...waypoint })),
    );
  }
  simulate(scenario);
  useOverlays.setState(switches((key) => scenario.overlays.includes(key)));
  useInstrumentBar.setState({ isOpen: true });
  const { lat, lng, zoom } = scenario.center;
  const follows = useFollowBoat.getState();
  showPlace(lat, lng, zoom);
  useFollowBoat.setState(follows); // the chart goes where the boat is
}
