import type { Text } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { type BoatPosition, useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../course/reckoning/useReckoning';
import { placeToCall } from './placeToCall';
import { obstacle, useVhfDsc } from './useVhfDsc';

const LOOK_MS = 5000;

/** The place that a call made now would tell. */
export function usePlaceToCall(): BoatPosition | null {
  const now = useNow(LOOK_MS);
  const position = useBoat((s) => s.position);
  const reckoned = useReckoning((s) => s.reckoned);
  return placeToCall({ position }, reckoned, now);
}

/** Why no distress call can be made now. */
export function useObstacle(): Text | null {
  const config = useVhfDsc((s) => s.config);
  const isSimulated = useBoat((s) => s.isSimulated);
  return obstacle(config, usePlaceToCall() !== null, isSimulated);
}
