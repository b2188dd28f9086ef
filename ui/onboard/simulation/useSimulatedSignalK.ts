import { create } from 'zustand';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import type { SimulationScenario } from './simulationScenarios';

/** The simulated boat sails this many times faster than a real one. */
export const SIM_TIME_FACTOR = 10;

interface SimulatedSignalK {
  /** The demonstration that runs. */
  scenario: SimulationScenario | null;
  /** What the simulated boat's instruments say. */
  data: InstrumentSnapshot | null;
  /** The heading that the boat is held on, about which a sea swings it. */
  heading: number;
  /** The one that the sailor has given to the simulated autopilot; null while the boat finds its way itself. */
  orderedHeading: number | null;
}

export const useSimulatedSignalK = create<SimulatedSignalK>()(() => ({
  scenario: null,
  data: null,
  heading: 0,
  orderedHeading: null,
}));

/** A demonstration runs: nothing that is shown or pressed has to do with the real boat. */
export const isSimulated = ({ data }: SimulatedSignalK) => data !== null;
