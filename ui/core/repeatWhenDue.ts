/**
 * How often the clock is checked. One timer for the whole wait would be late, because timers pause while the computer
 * sleeps.
 */
const CHECK_MS = 10_000;

/**
 * Runs async work when it is due, checked against the clock. Each run says through `setDue` when the next one is due;
 * without that there is none. Returns the clean-up, which aborts the signal. What the work throws once aborted is
 * ignored.
 */
export function repeatWhenDue(
  work: (signal: AbortSignal, setDue: (timeMs: number) => void) => Promise<unknown>,
  firstDueMs = 0,
): () => void {
  const abort = new AbortController();
  let dueMs = firstDueMs;
  const setDue = (timeMs: number) => {
    dueMs = timeMs;
  };
  const runIfDue = () => {
    if (Date.now() < dueMs) return;
    dueMs = Number.POSITIVE_INFINITY; // until this run has set the next time
    work(abort.signal, setDue).catch((error: unknown) => {
      if (!abort.signal.aborted) throw error;
    });
  };
  runIfDue();
  const timer = setInterval(runIfDue, CHECK_MS);
  return () => {
    abort.abort();
    clearInterval(timer);
  };
}
