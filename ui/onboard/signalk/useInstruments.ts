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

/** The boat's readings for all views, updated at most five times a second. During a demonstration, the simulated boat's. */
export const useInstruments = create<Instruments>()(() => ({ data: null, status: 'disconnected' }));

function publish() {
  const simulated = useSimulatedSignalK.getState().data;
  const { data, status } = useSignalK.getState();
  useInstruments.setState(simulated ? { data: simulated, status: 'connected' } : { data, status });
}

/** Connects to the boat and publishes its readings. Returns the clean-up. */
export function openInstruments(): () => void {
  let throttle: ReturnType<typeof setTimeout> | undefined;
  let hasChanges = false;
  const publishThrottled = () => {
    hasChanges = true;
    if (throttle !== undefined) return;
    publish();
    hasChanges = false;
    throttle = setTimeout(() => {
      throttle = undefined;
      if (hasChanges) publishThrottled();
    }, redrawIntervalMs());
  };
  const unsubscribe = [
    onChangeOf(useSignalK, publishThrottled),
    // Not throttled, so that real and simulated readings are never shown together.
    onChangeOf(useSimulatedSignalK, publish),
  ];
  const closeSignalK = openSignalK();
  return () => {
    closeSignalK();
    for (const stop of unsubscribe) stop();
    clearTimeout(throttle);
  };
}
