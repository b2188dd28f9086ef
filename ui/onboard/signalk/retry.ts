import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';

const FIRST_MS = 5000;
const LONGEST_MS = 60_000;

/**
 * Exponential back-off: tries again after 5, 10, 20, 40 and then every 60 seconds, until it is reset. While something
 * watches over the boat, an alarm waits for its position: then every 5 seconds.
 */
export class Retry {
  private readonly again: () => void;
  private delayMs = FIRST_MS;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(again: () => void) {
    this.again = again;
  }

  schedule(waitedMs = FIRST_MS): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      if (waitedMs < this.delayMs && !firstActiveWatch(useActiveWatches.getState())) {
        this.schedule(waitedMs + FIRST_MS);
        return;
      }
      this.delayMs = Math.min(2 * this.delayMs, LONGEST_MS);
      this.again();
    }, FIRST_MS);
  }

  reset(): void {
    this.delayMs = FIRST_MS;
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
