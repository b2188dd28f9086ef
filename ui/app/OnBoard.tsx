/*
 * Connects the onboard views, which are the instruments, the own ship and the simulations, to the
 * stores and actions of the app. A running scenario affects all three through `activeScenario`.
 */
import { lazyView } from '../core/kit/lazyView';
import { OwnShipLayer } from '../onboard/ship/OwnShipLayer';
import { useInstruments } from '../onboard/signalk/useInstruments';
import { useSignalK } from '../onboard/signalk/useSignalK';
import { SimulationPanel } from '../onboard/simulation/SimulationPanel';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { stopFollowingBoat, toggleInstruments } from './actions';
import { startScenario, stopScenario, toggleSimulationPanel } from './scenarios';
import { useApp } from './state';

const InstrumentPanel = lazyView(
  async () => (await import('../onboard/instruments/InstrumentPanel')).InstrumentPanel,
);

/**
 * One shared array, because a selector that returns a new `[]` each time looks like a changed
 * value to the store and causes needless renders.
 */
const NO_WAYPOINTS: never[] = [];

/** The instrument bar below the chart. */
export function Instruments() {
  const isDemonstration = useApp((s) => s.activeScenario !== null);
  const { data, status } = useInstruments();
  const configured = useSignalK((s) => s.configured);
  const httpUrl = useSignalK((s) => s.httpUrl);
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints ?? NO_WAYPOINTS);
  // A demonstration counts as configured even without a Signal K connection set up, and the panel
  // then gets no server address.
  return (
    <InstrumentPanel
      data={data}
      status={status}
      configured={isDemonstration || configured}
      debugMode={isDemonstration}
      httpUrl={isDemonstration ? null : httpUrl}
      waypoints={waypoints}
      onClose={toggleInstruments}
      onToggleDebug={toggleSimulationPanel}
    />
  );
}

export function OwnShip() {
  const followBoat = useApp((s) => s.followBoat);
  const scenario = useApp((s) => s.activeScenario?.id);
  // A new key makes React discard the layer and mount a fresh one, so no state carries over when a
  // scenario starts, changes or ends.
  return <OwnShipLayer key={scenario} followBoat={followBoat} onFollowBoatOff={stopFollowingBoat} />;
}

export function Simulations() {
  const visible = useApp((s) => s.simulationPanelOpen);
  const activeScenario = useApp((s) => s.activeScenario?.id ?? null);
  return (
    <SimulationPanel
      visible={visible}
      onClose={toggleSimulationPanel}
      activeScenario={activeScenario}
      onStartScenario={startScenario}
      onStopScenario={stopScenario}
    />
  );
}
