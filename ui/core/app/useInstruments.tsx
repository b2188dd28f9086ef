import type { StreamStatus } from '../../onboard/connectSignalK';
import type { InstrumentSnapshot } from '../../onboard/instrumentSnapshot';
import { useSignalK } from '../../onboard/useSignalK';
import { useSimulatedSignalK } from '../../onboard/useSimulatedSignalK';
import { useApp } from './state';

/**
 * What a view needs of the boat's instruments; while a demonstration runs, the simulated boat's stand in their place.
 * Select no more than is shown: the instruments speak ten times a second.
 */
export function useInstruments<T>(select: (data: InstrumentSnapshot | null) => T): T {
  const isDemonstration = useApp((s) => s.activeScenario !== null);
  const live = useSignalK((s) => (isDemonstration ? null : select(s.data)));
  const simulated = useSimulatedSignalK((s) => (isDemonstration ? select(s.data) : null));
  return (isDemonstration ? simulated : live) as T;
}

export function useInstrumentStatus(): StreamStatus {
  const isDemonstration = useApp((s) => s.activeScenario !== null);
  const status = useSignalK((s) => s.status);
  return isDemonstration ? 'connected' : status;
}
