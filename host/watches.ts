import type { Interruption } from '../common/interruption';
import type { WindowEnd } from './platform/appWindow';
import { tellLauncher } from './updates/tellLauncher';
import type { WatchHeartbeat } from './watchHeartbeat';

export type Watches = ReturnType<typeof createWatches>;

/**
 * Tracks whether the page has a watch on, such as an anchor alarm. While one is on, the window and the program are restarted
 * after a crash, and quitting has to be confirmed. `crashedAtMs` is when an earlier program crashed during a watch, and `isUnattended`
 * tells that this one was started by the launcher, not by the sailor.
 */
export function createWatches(crashedAtMs: number | null, heartbeat: WatchHeartbeat, isUnattended = false) {
  let areOn = crashedAtMs !== null;
  /** The interruption that the next page has to report to the sailor. */
  let interruption: Interruption | null =
    crashedAtMs === null ? null : { from: crashedAtMs, isClosed: false, isUnattended };
  /** The page is asking the sailor whether the watches may end. Closing the window now means yes. */
  let isAsking = false;
  let askInPage: () => void = () => {};

  const interrupt = (isClosed: boolean, sinceMs = Date.now()) => {
    if (!areOn) return;
    if (!interruption) {
      void tellLauncher('blind');
      heartbeat.freeze();
    }
    interruption = { from: interruption?.from ?? sinceMs, isClosed, isUnattended: !isClosed };
  };

  return {
    areOn: () => areOn,
    /** Call this when the page has crashed or hangs. `sinceMs` is when it last worked. */
    interrupt: (sinceMs?: number) => interrupt(false, sinceMs),
    /** Whether the window has to be reopened after it ended in this way: after a crash, and when it was closed during a watch. */
    needWindowAfter(end: WindowEnd): boolean {
      if (end === 'closed by program' || (end === 'closed by user' && (!areOn || isAsking))) return false;
      interrupt(end === 'closed by user');
      return true;
    },
    /**
     * Whether the program may quit now. If not, the page asks the sailor to confirm. If the window is lost, the page of the
     * next window asks.
     */
    mayEnd(): boolean {
      if (!areOn || isAsking) return true;
      isAsking = true;
      if (interruption) interruption = { ...interruption, isClosed: true, isUnattended: false };
      else askInPage();
      return false;
    },
    /** Functions for the page. `services/watches.ts` adds them to the bridge. */
    page: {
      report(nowOn: boolean) {
        areOn = nowOn;
        if (nowOn) heartbeat.start();
        else void heartbeat.remove();
        void tellLauncher(nowOn ? 'watching' : 'idle'); // 'watching' also ends an interruption
      },
      takeInterruption(): Interruption | null {
        const latest = interruption;
        interruption = null;
        isAsking = latest?.isClosed ?? false;
        return latest;
      },
      keepOn() {
        isAsking = false;
      },
      onQuitAsked(ask: () => void) {
        askInPage = ask;
      },
    },
  };
}
