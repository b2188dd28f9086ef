import type { Text } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { type BoatPosition, useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../core/session/useReckoning';
import { positionForCall } from './positionForCall';
import { noCallReason, useVhfDsc } from './useVhfDsc';

const REFRESH_MS = 5000;

/** The position that a distress call made now would report. */
export function usePositionForCall(): BoatPosition | null {
  const now = useNow(REFRESH_MS);
  const position = useBoat((s) => s.position);
  const reckoned = useReckoning((s) => s.reckoned);
  return positionForCall({ position }, reckoned, now);
}

/** Why no distress call can be made now; null when one can. */
export function useNoCallReason(): Text | null {
  const config = useVhfDsc((s) => s.config);
  const now = useNow(REFRESH_MS);
  const hasPositionNow = () =>
    positionForCall(useBoat.getState(), useReckoning.getState().reckoned, now) !== null;
  useReckoning(hasPositionNow); // renders only when the answer changes
  const hasPosition = useBoat(hasPositionNow);
  const isSimulated = useBoat((s) => s.isSimulated);
  return noCallReason(config, hasPosition, isSimulated);
}
