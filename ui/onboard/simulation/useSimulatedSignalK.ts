import { create } from 'zustand';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import type { SimulationScenario } from './simulationScenarios';

interface SimulatedSignalK {
  /** The demonstration that runs. */
  scenario: SimulationScenario | null;
  /** What the simulated boat's instruments say. */
  data: InstrumentSnapshot | null;
}

export const useSimulatedSignalK = create<SimulatedSignalK>()(() => ({ scenario: null, data: null }));

/** A demonstration runs: nothing that is shown or pressed has to do with the real boat. */
export const isSimulated = ({ data }: SimulatedSignalK) => data !== null;
