import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { redrawIntervalMs } from '../../core/session/redrawPace';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import type { StreamStatus } from './connectSignalK';
import type { InstrumentSnapshot } from './instrumentSnapshot';
import { openSignalK, useSignalK } from './useSignalK';

interface Instruments {
  data: InstrumentSnapshot | null;
  status: StreamStatus;
}

/** The boat's instruments for all views; while a demonstration runs, the simulated boat's in their place. */
export const useInstruments = create<Instruments>()(() => ({ data: null, status: 'disconnected' }));

function show() {
  const simulated = useSimulatedSignalK.getState().data;
  const { data, status } = useSignalK.getState();
  useInstruments.setState(simulated ? { data: simulated, status: 'connected' } : { data, status });
}

/** Connects to the boat and publishes its readings. Returns the clean-up. */
export function openInstruments(): () => void {
  let pause: ReturnType<typeof setTimeout> | undefined;
  let waiting = false;
  const changed = () => {
    waiting = true;
    if (pause !== undefined) return;
    show();
    waiting = false;
    pause = setTimeout(() => {
      pause = undefined;
      if (waiting) changed();
    }, redrawIntervalMs());
  };
  const unsubscribe = [
    onChangeOf(useSignalK, changed),
    // At once, so that real and simulated values are never shown together.
    onChangeOf(useSimulatedSignalK, show),
  ];
  const closeSignalK = openSignalK();
  return () => {
    closeSignalK();
    for (const stop of unsubscribe) stop();
    clearTimeout(pause);
  };
}
