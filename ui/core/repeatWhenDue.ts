/**
 * Interval at which the clock is checked. A single timer for the whole wait would fire late, because timers pause while the
 * computer sleeps.
 */
const CHECK_MS = 10_000;

/**
 * Runs async work when it is due, checked against the clock. A run calls `setDue` with the time of the next run; a run that
 * doesn't call it is the last. Returns the clean-up, which aborts the signal. Errors that the work throws after the abort are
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
