/** For work of which only the newest counts: each call aborts the one before, and returns a new signal. */
export function oneAtATime(): () => AbortSignal {
  let newest = new AbortController();
  return () => {
    newest.abort();
    newest = new AbortController();
    return newest.signal;
  };
}
