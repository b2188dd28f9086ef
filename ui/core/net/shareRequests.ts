interface Shared<T> {
  answer: Promise<T>;
  cancel: AbortController;
  waiting: number;
}

/**
 * Deduplicates requests: callers that want the same thing share the one in flight. It is cancelled when the last of
 * them has left.
 */
export function shareRequests<T>() {
  const running = new Map<string, Shared<T>>();

  function begin(key: string, request: (signal: AbortSignal) => Promise<T>): Shared<T> {
    const cancel = new AbortController();
    const shared = { answer: request(cancel.signal), cancel, waiting: 0 };
    running.set(key, shared);
    const end = () => void (running.get(key) === shared && running.delete(key));
    shared.answer.then(end, end);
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
      shared.answer.then(resolve, reject).finally(() => signal?.removeEventListener('abort', leave));
    });
  };
}
