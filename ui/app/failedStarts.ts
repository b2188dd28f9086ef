import * as v from 'valibot';
import { desktopBridge } from '../core/net/desktopBridge';
import { resetWorkspace, sealStorage, storedValue } from '../core/store/storedValue';

/** Number of failed starts in a row. */
const failedStarts = storedValue('brivanta-failed-starts', v.number(), 0);

/** A start counts as successful after this time: everything that is restored has been loaded by then. */
const SUCCESS_AFTER_MS = 5000;

/** Stops counting this start as failed. Call it before sealing the storage: after that, it can't be stored any more. */
export const markStartSuccessful = () => failedStarts.remove();

/**
 * Returns how many starts in a row failed before this one. This one counts as failed until it has lasted for a while or
 * the window is closed, so hangs and crashes are counted too, which no code can catch.
 */
function countStart(): number {
  const failuresBefore = failedStarts.read();
  failedStarts.write(failuresBefore + 1);
  setTimeout(markStartSuccessful, SUCCESS_AFTER_MS);
  window.addEventListener('pagehide', markStartSuccessful);
  return failuresBefore;
}

/**
 * Reloads the page without the stored layers, files and routes that were open: one of them may make each start fail.
 */
export function startWithNothingOpen() {
  resetWorkspace();
  failedStarts.remove();
  sealStorage();
  location.reload();
}

/** After this many failed starts the user is asked how to start. */
const MAX_FAILURES = 2;
/**
 * While a watch such as the anchor alarm is on, the crew may be asleep. So nothing is asked: after this many failed starts, the
 * program starts with nothing open.
 */
const MAX_FAILURES_ON_WATCH = 3;

/** Counts this start, and returns whether the user must be asked how to start. */
export async function keepsFailing(): Promise<boolean> {
  const failures = countStart();
  if (failures < MAX_FAILURES) return false;
  const isOnWatch = (await desktopBridge()?.watches.areOn()) ?? false;
  if (isOnWatch && failures >= MAX_FAILURES_ON_WATCH) startWithNothingOpen();
  return !isOnWatch;
}
