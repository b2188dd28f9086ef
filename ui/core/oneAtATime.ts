/** Returns a function that starts a new run: it aborts the signal of the run before and returns one for the new run. */
export function oneAtATime(): () => AbortSignal {
  let currentRun = new AbortController();
  return () => {
    currentRun.abort();
    currentRun = new AbortController();
    return currentRun.signal;
  };
}
