/*
 * Connects the views of the boat's instruments to the stores. Readings come through
 * `useInstruments`, which switches between the real and the simulated boat, so these components
 * needn't choose a source themselves. They only tell their views whether a demonstration is
 * running, which is the case while `activeScenario` isn't null.
 */
import { InstrumentPanelMemo } from '../../onboard/InstrumentPanel';
import { OwnShipLayer } from '../../onboard/OwnShipLayer';
import { oldReadings } from '../../onboard/readingAge';
import { SimulationPanel } from '../../onboard/SimulationPanel';
import { useSignalK } from '../../onboard/useSignalK';
import { activeRoute, useUserRoutes } from '../../planning/useUserRoutes';
import { useNow } from '../kit/useNow';
import { stopFollowingBoat, toggleInstruments } from './actions';
import { startScenario, stopScenario, toggleSimulationPanel } from './scenarios';
import { useApp } from './state';
import { useInstrumentStatus, useInstruments } from './useInstruments';

/**
 * One shared array for the case without an active route. A new `[]` in the selector would differ
 * at each call, and the store would see a change each time.
 */
const NO_WAYPOINTS: never[] = [];

/** The instrument bar below the chart. */
export function Instruments() {
  const isDemonstration = useApp((s) => s.activeScenario !== null);
  // Takes the whole snapshot, so the bar redraws with each update of the instruments.
  const data = useInstruments((all) => all);
  const status = useInstrumentStatus();
  const configured = useSignalK((s) => s.configured);
  const httpUrl = useSignalK((s) => s.httpUrl);
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints ?? NO_WAYPOINTS);
  return (
    <InstrumentPanelMemo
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

const AGE_STEP_MS = 5000;

export function OwnShip() {
  const enabled = useApp((s) => s.overlays.showOwnShip);
  const followBoat = useApp((s) => s.followBoat);
  const scenario = useApp((s) => s.activeScenario?.id);
  // Makes the age advance even when no new data arrives, which is just when a position grows old.
  const now = useNow(AGE_STEP_MS);
  const navigation = useInstruments((data) => data?.navigation ?? null);
  // Null without a snapshot; the `??` below turns that into undefined for the layer.
  const positionAge = useInstruments((data) => data && oldReadings(data.seenAt, now)['navigation.position']);
  // The key changes when a scenario starts, ends or gives way to another. React then builds the
  // layer anew, so nothing that it remembers of one boat carries over to the other.
  return (
    <OwnShipLayer
      key={scenario}
      navigation={navigation}
      positionAge={positionAge ?? undefined}
      enabled={enabled}
      followBoat={followBoat}
      onFollowBoatOff={stopFollowingBoat}
      debugMode={scenario !== undefined}
    />
  );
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
