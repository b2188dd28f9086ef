import { onChangeOf } from '../../core/kit/reportFaults';
import { instrumentsOf, launchBoat, type SimulatedBoat, sailOn, tacked } from './simulatedBoat';
import type { SimulationScenario } from './simulationScenarios';
import { useSimulatedSignalK } from './useSimulatedSignalK';

/** Sent to make the simulated boat tack. */
export const SIM_TACK_EVENT = 'brivanta:sim-tack';

const TICK_MS = 1000;

/** Starts a scenario, which replaces a running one. It stops once `useSimulatedSignalK` no longer contains it. */
export function simulate(chosen: SimulationScenario): void {
  const scenario = { ...chosen }; // a copy: its identity distinguishes this run from others of the same scenario
  let boat: SimulatedBoat = launchBoat(scenario);
  const tick = () => {
    boat = sailOn(boat, scenario, useSimulatedSignalK.getState().orderedHeading);
    const data = instrumentsOf(boat, scenario, Date.now());
    useSimulatedSignalK.setState({ scenario, data, heading: boat.heading });
  };
  const tack = () => {
    boat = tacked(boat);
  };
  useSimulatedSignalK.setState({ orderedHeading: null });
  tick();
  const timer = setInterval(tick, TICK_MS);
  addEventListener(SIM_TACK_EVENT, tack);
  const unsubscribe = onChangeOf(useSimulatedSignalK, (now) => {
    if (now.scenario === scenario) return;
    clearInterval(timer);
    removeEventListener(SIM_TACK_EVENT, tack);
    unsubscribe();
  });
}
