/** For work of which only the newest counts: each call cancels what began before, and answers the signal of the next. */
export function oneAtATime(): () => AbortSignal {
  let newest = new AbortController();
  return () => {
    newest.abort();
    newest = new AbortController();
    return newest.signal;
  };
}
