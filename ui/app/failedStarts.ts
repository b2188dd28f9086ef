import * as v from 'valibot';
import { desktopBridge } from '../core/net/desktopBridge';
import { resetWorkspace, sealStorage, storedValue } from '../core/store/storedValue';

const inARow = storedValue('brivanta-failed-starts', v.number(), 0);

/** By then everything that comes back at a start is there. */
const STANDS_AFTER_MS = 5000;

/**
 * Returns how many starts in a row failed before this one, and counts this one as failed until the window has stood
 * for a while or is closed. So hangs and crashes count too, which no code can catch.
 */
function countStart(): number {
  const before = inARow.read();
  inARow.write(before + 1);
  const stands = () => inARow.remove();
  setTimeout(stands, STANDS_AFTER_MS);
  window.addEventListener('pagehide', stands);
  return before;
}

/** For when something that is stored makes the window fail each time. */
export function startWithNothingOpen() {
  resetWorkspace();
  inARow.remove(); // the next start begins anew, with nothing held against it
  sealStorage();
  location.reload();
}

/** So many failures in a row, and the sailor is asked before the next try. */
const MANY = 2;
/** Nobody may be awake to be asked while a watch is on: after so many, what may be the cause stays closed. */
const MANY_ON_WATCH = 3;

/** Whether the window can't go on without the sailor. */
export async function keepsFailing(): Promise<boolean> {
  const failures = countStart();
  if (failures < MANY) return false;
  const isOnWatch = (await desktopBridge()?.watches.areOn()) ?? false;
  if (isOnWatch && failures >= MANY_ON_WATCH) startWithNothingOpen();
  return !isOnWatch;
}
