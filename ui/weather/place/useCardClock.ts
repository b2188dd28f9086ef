import { formatUtcOffset } from '../../core/i18n/clock';
import { useNow } from '../../core/kit/useNow';
import { isFarFromUtc } from '../momentText';

const MINUTE_MS = 60_000;
/** In some time zones the day begins at a quarter or half past an hour of UTC. */
const STEP_MS = 15 * MINUTE_MS;

/**
 * The clock of all times in the card of a harbour or town: UTC, or the sailor's own where the days of UTC aren't his. Add `offsetMs` to a
 * time to write it as if it were UTC.
 */
export function useCardClock() {
  const now = useNow(STEP_MS);
  const offsetMs = isFarFromUtc(now) ? -new Date(now).getTimezoneOffset() * MINUTE_MS : 0;
  return { now, offsetMs, zone: formatUtcOffset(offsetMs / MINUTE_MS) };
}
