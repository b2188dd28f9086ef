import { useMemo } from 'react';
import { finePosition, useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../core/session/useReckoning';
import { type BoatPlace, boatPlace } from './boatPlace';
import { type MobSearch, searchFor, sharedErrorOf } from './mobEvent';
import { useManOverboard } from './useManOverboard';

/** The boat's position now, by a receiver or by dead reckoning; null while unknown. */
export function useBoatNow(): BoatPlace | null {
  const now = useManOverboard((s) => s.now);
  const newest = useBoat((s) => s.newest);
  const hasFix = finePosition({ newest }, now) !== null;
  const reckoned = useReckoning((s) => (hasFix ? null : s.reckoned));
  const event = useManOverboard((s) => s.event);
  return useMemo(
    () => boatPlace({ newest }, reckoned, now, sharedErrorOf(event)),
    [newest, reckoned, now, event],
  );
}

/** Where to search now, updated every second; null while nobody is overboard. */
export function useMobSearch(): MobSearch | null {
  const { event, now, current, pattern } = useManOverboard();
  const boat = useBoatNow();
  return useMemo(
    () => event && searchFor(event, boat, current, pattern, now),
    [event, boat, current, pattern, now],
  );
}
