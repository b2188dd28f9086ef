import { create } from 'zustand';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { instrumentsOf, launchBoat, type SimulatedBoat, sailOn, tacked } from './simulatedBoat';
import type { SimulationScenario } from './simulationScenarios';

/** Puts the simulated boat on its other tack. */
export const SIM_TACK_EVENT = 'brivanta:sim-tack';

const TICK_MS = 1000;

interface SimulatedSignalK {
  /** The demonstration that runs. */
  scenario: SimulationScenario | null;
  /** What the simulated boat's instruments say. */
  data: InstrumentSnapshot | null;
}

export const useSimulatedSignalK = create<SimulatedSignalK>()(() => ({ scenario: null, data: null }));

/** A demonstration runs: nothing that is shown or pressed has to do with the real boat. */
export const isSimulated = ({ data }: SimulatedSignalK) => data !== null;

let end = () => {};

/** Starts a scenario in place of the running one; null ends the demonstration. */
export function simulate(scenario: SimulationScenario | null): void {
  end();
  end = () => {};
  if (!scenario) {
    useSimulatedSignalK.setState({ scenario: null, data: null });
    return;
  }
  let boat: SimulatedBoat = launchBoat(scenario);
  const tick = () => {
    boat = sailOn(boat, scenario);
    useSimulatedSignalK.setState({ scenario, data: instrumentsOf(boat, scenario, Date.now()) });
  };
  const tack = () => {
    boat = tacked(boat);
  };
  tick();
  const timer = setInterval(tick, TICK_MS);
  addEventListener(SIM_TACK_EVENT, tack);
  end = () => {
    clearInterval(timer);
    removeEventListener(SIM_TACK_EVENT, tack);
  };
}
