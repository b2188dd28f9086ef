import { create } from 'zustand';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import type { SimulationScenario } from './simulationScenarios';

/** A demonstration runs faster than real time by this factor. */
export const SIM_TIME_FACTOR = 10;

interface SimulatedSignalK {
  /** The running demonstration; null while none runs. */
  scenario: SimulationScenario | null;
  /** Readings of the simulated boat. */
  data: InstrumentSnapshot | null;
  /** The steered heading. The heading in `data` swings around it, as in waves. */
  heading: number;
  /** The heading that the simulated autopilot was given; null while the boat sails to its marks by itself. */
  orderedHeading: number | null;
}

/** The running demonstration and its simulated boat. */
export const useSimulatedSignalK = create<SimulatedSignalK>()(() => ({
  scenario: null,
  data: null,
  heading: 0,
  orderedHeading: null,
}));

/** Whether a demonstration runs. Meanwhile the views show the simulated boat, and no command reaches the real one. */
export const isSimulated = ({ data }: SimulatedSignalK) => data !== null;
