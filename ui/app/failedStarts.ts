import * as v from 'valibot';
import { storedValue } from '../core/store/storedValue';

const inARow = storedValue('brivanta-failed-starts', v.number(), 0);

/** By then everything that comes back at a start is there. */
const STANDS_AFTER_MS = 5000;

/**
 * Returns how many starts in a row failed before this one, and counts this one as failed until the window has stood
 * for a while or is closed. So hangs and crashes count too, which no code can catch.
 */
export function countStart(): number {
  const before = inARow.read();
  inARow.write(before + 1);
  const stands = () => inARow.remove();
  setTimeout(stands, STANDS_AFTER_MS);
  window.addEventListener('pagehide', stands);
  return before;
}

/** The next start begins anew, with nothing held against it. */
export const forgetFailedStarts = () => inARow.remove();
