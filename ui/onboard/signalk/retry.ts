import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';

const MIN_DELAY_MS = 5000;
const MAX_DELAY_MS = 60_000;

/**
 * Exponential backoff: retries after 5, 10, 20, 40 and then every 60 seconds, until it is reset. While a watch such as the
 * anchor alarm is on, which needs the connection, it retries every 5 seconds.
 */
export class Retry {
  private readonly retry: () => void;
  private delayMs = MIN_DELAY_MS;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(retry: () => void) {
    this.retry = retry;
  }

  /** Schedules the next try. Waits in steps of 5 seconds, because a watch may be switched on meanwhile. */
  schedule(waitedMs = MIN_DELAY_MS): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      if (waitedMs < this.delayMs && !firstActiveWatch(useActiveWatches.getState())) {
        this.schedule(waitedMs + MIN_DELAY_MS);
        return;
      }
      this.delayMs = Math.min(2 * this.delayMs, MAX_DELAY_MS);
      this.retry();
    }, MIN_DELAY_MS);
  }

  /** Starts again with the shortest delay. Called once the connection works. */
  reset(): void {
    this.delayMs = MIN_DELAY_MS;
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
