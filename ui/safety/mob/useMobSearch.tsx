import { useMemo } from 'react';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { type MobSearch, searchFor } from './mobEvent';
import { useManOverboard } from './useManOverboard';

/** Where the boat is, while that is known. */
export function useBoatNow() {
  const now = useManOverboard((s) => s.now);
  return useBoat((boat) => positionNow(boat, now));
}

/** The search at this second; null while nobody is overboard. */
export function useMobSearch(): MobSearch | null {
  const { event, now, current, pattern } = useManOverboard();
  const boat = useBoatNow();
  return useMemo(
    () => event && searchFor(event, boat, current, pattern, now),
    [event, boat, current, pattern, now],
  );
}
