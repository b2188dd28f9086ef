import { useShallow } from 'zustand/react/shallow';
import { useNow } from '../../core/kit/useNow';
import { emptySignalKSnapshot, type InstrumentSnapshot } from './instrumentSnapshot';
import { type Ages, oldReadings } from './readingAge';
import { useInstruments } from './useInstruments';

const NOTHING: InstrumentSnapshot = { ...emptySignalKSnapshot(), connected: false };

/** Selects what one view shows of the instruments, so that it is drawn again only when that changes. */
export const useReadings = <T>(select: (data: InstrumentSnapshot) => T): T =>
  useInstruments(useShallow(({ data }) => select(data ?? NOTHING)));

const AGE_STEP_MS = 5000;

/** The ages of what is no longer new. */
export function useAges(): Ages {
  const now = useNow(AGE_STEP_MS);
  return useReadings(({ seenAt }) => oldReadings(seenAt, now));
}
