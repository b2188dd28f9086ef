import type { Interruption } from '../common/interruption';
import type { WindowEnd } from './platform/appWindow';
import { tellLauncher } from './updates/tellLauncher';
import type { WatchMark } from './watchMark';

export type Watches = ReturnType<typeof watchesAtStart>;

/**
 * What the page watches over, as far as window and program are concerned: while a watch is on, both come back when they
 * die. `diedAt` is when an earlier program died that kept one.
 */
export function watchesAtStart(diedAt: number | null, mark: WatchMark) {
  let areOn = diedAt !== null;
  /** What the next page has to be told. */
  let interruption: Interruption | null = diedAt === null ? null : { from: diedAt, isClosed: false };
  /** The sailor is being asked whether the watches may end. Whoever closes the window then has answered. */
  let isAsked = false;
  let ask: () => void = () => {};

  const interrupt = (isClosed: boolean) => {
    if (!areOn) return;
    if (!interruption) {
      void tellLauncher('blind');
      mark.leave();
    }
    interruption = { from: interruption?.from ?? Date.now(), isClosed };
  };

  return {
    areOn: () => areOn,
    interrupt: () => interrupt(false),
    /** Whether the window has to be opened again after such an end. */
    needWindowAfter(end: WindowEnd): boolean {
      if (!areOn || end === 'by program' || (end === 'by hand' && isAsked)) return false;
      interrupt(end === 'by hand');
      return true;
    },
    /** Whether the program may end now. If not, the page asks the sailor: without a window the next one does. */
    mayEnd(): boolean {
      if (!areOn || isAsked) return true;
      isAsked = true;
      if (interruption) interruption = { ...interruption, isClosed: true };
      else ask();
      return false;
    },
    page: {
      tell(nowOn: boolean) {
        areOn = nowOn;
        if (nowOn) mark.keep();
        else void mark.remove();
        void tellLauncher(nowOn ? 'watching' : 'idle'); // also after a death: from now on somebody watches again
      },
      takeInterruption(): Interruption | null {
        const taken = interruption;
        interruption = null;
        isAsked = taken?.isClosed ?? false;
        return taken;
      },
      goOn() {
        isAsked = false;
      },
      onAsked(tell: () => void) {
        ask = tell;
      },
    },
  };
}
