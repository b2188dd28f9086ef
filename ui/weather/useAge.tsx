import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { formatUpdatedAgo } from '../core/i18n/times';
import { useNow } from '../core/kit/useNow';

const STEP_MS = 15_000;

/**
 * A forecast's age as text, updated with the clock; null without a forecast. It is old after a day, and also if it was made in the
 * future: then its age is unknown, because the clock was set back since.
 */
export function useAge(madeAtMs: number | null | undefined): { text: string; isOld: boolean } | null {
  const now = useNow(STEP_MS);
  if (madeAtMs == null) return null;
  return {
    text: formatUpdatedAgo(madeAtMs, now),
    isOld: now - madeAtMs > DAY_MS || madeAtMs - now > HOUR_MS,
  };
}
