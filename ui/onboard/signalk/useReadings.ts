import { useShallow } from 'zustand/react/shallow';
import { useNow } from '../../core/kit/useNow';
import { emptySignalKSnapshot, type InstrumentSnapshot } from './instrumentSnapshot';
import { type Ages, oldReadings } from './readingAge';
import { useInstruments } from './useInstruments';

const NOTHING: InstrumentSnapshot = { ...emptySignalKSnapshot(), connected: false };

/** Selects the readings that a view shows, so that it is redrawn only when they change. */
export const useReadings = <T>(select: (data: InstrumentSnapshot) => T): T =>
  useInstruments(useShallow(({ data }) => select(data ?? NOTHING)));

const AGE_STEP_MS = 5000;

/** The ages of old readings, for views that mark them. */
export function useAges(): Ages {
  const now = useNow(AGE_STEP_MS);
  return useReadings(({ seenAt }) => oldReadings(seenAt, now));
}
