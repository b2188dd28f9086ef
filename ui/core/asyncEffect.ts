/**
 * Runs async work for as long as an effect lasts: `useEffect(() => asyncEffect(async (signal) => …), [query])`. Returns the
 * clean-up, which aborts the signal. The work must check the signal before it sets any state, so that a late result can't overwrite
 * a newer one. Errors that it throws after the abort are ignored.
 */
export function asyncEffect(work: (signal: AbortSignal) => Promise<unknown>): () => void {
  const run = new AbortController();
  work(run.signal).catch((error: unknown) => {
    if (!run.signal.aborted) throw error;
  });
  return () => run.abort();
}
