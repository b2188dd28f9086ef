interface Shared<T> {
  result: Promise<T>;
  cancel: AbortController;
  /** Number of callers that wait for the result. */
  waiting: number;
}

/**
 * Returns a function that deduplicates requests: calls with the same key share the request in flight. It is aborted when the
 * last caller has aborted its own signal.
 */
export function shareRequests<T>() {
  const running = new Map<string, Shared<T>>();

  function begin(key: string, request: (signal: AbortSignal) => Promise<T>): Shared<T> {
    const cancel = new AbortController();
    const shared = { result: request(cancel.signal), cancel, waiting: 0 };
    running.set(key, shared);
    const forget = () => {
      if (running.get(key) === shared) running.delete(key);
    };
    shared.result.then(forget, forget);
    return shared;
  }

  return async (
    key: string,
    request: (signal: AbortSignal) => Promise<T>,
    signal?: AbortSignal,
  ): Promise<T> => {
    signal?.throwIfAborted();
    const shared = running.get(key) ?? begin(key, request);
    shared.waiting++;
    return new Promise<T>((resolve, reject) => {
      const leave = () => {
        reject(signal?.reason);
        if (--shared.waiting > 0) return;
        running.delete(key);
        shared.cancel.abort(signal?.reason);
      };
      signal?.addEventListener('abort', leave, { once: true });
      shared.result.then(resolve, reject).finally(() => signal?.removeEventListener('abort', leave));
    });
  };
}
