import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import type { StreamStatus } from './connectSignalK';
import type { InstrumentSnapshot } from './instrumentSnapshot';
import { openSignalK, useSignalK } from './useSignalK';

interface Instruments {
  data: InstrumentSnapshot | null;
  status: StreamStatus;
}

/** The boat's readings for all views. During a demonstration, the simulated boat's. */
export const useInstruments = create<Instruments>()(() => ({ data: null, status: 'disconnected' }));

function publish() {
  const simulated = useSimulatedSignalK.getState().data;
  const { data, status } = useSignalK.getState();
  useInstruments.setState(simulated ? { data: simulated, status: 'connected' } : { data, status });
}

/** Connects to the boat and publishes its readings. Returns the clean-up. */
export function openInstruments(): () => void {
  const unsubscribe = [onChangeOf(useSignalK, publish), onChangeOf(useSimulatedSignalK, publish)];
  const closeSignalK = openSignalK();
  return () => {
    closeSignalK();
    for (const stop of unsubscribe) stop();
  };
}
