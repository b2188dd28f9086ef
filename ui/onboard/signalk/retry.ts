const FIRST_MS = 5000;
const LONGEST_MS = 60_000;

/** Tries again after 5, 10, 20, 40 and then every 60 seconds, until it is told that all is well. */
export class Retry {
  private readonly again: () => void;
  private delayMs = FIRST_MS;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(again: () => void) {
    this.again = again;
  }

  schedule(): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      this.delayMs = Math.min(2 * this.delayMs, LONGEST_MS);
      this.again();
    }, this.delayMs);
  }

  reset(): void {
    this.delayMs = FIRST_MS;
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
