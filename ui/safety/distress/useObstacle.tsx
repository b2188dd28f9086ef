import type { Text } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { obstacle, useVhfDsc } from './useVhfDsc';

const LOOK_MS = 5000;

/** Why no distress call can be made now. */
export function useObstacle(): Text | null {
  const now = useNow(LOOK_MS);
  const config = useVhfDsc((s) => s.config);
  return useBoat((boat) => obstacle(config, positionNow(boat, now) !== null, boat.isSimulated));
}
