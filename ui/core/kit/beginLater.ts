const RETRY_MS = 20_000;

/**
 * Wraps background work for a feature's `session` whose code is loaded later, so that the window opens fast. If it could not be
 * loaded, that is reported and tried again.
 */
export function beginLater(load: () => Promise<() => () => void>): () => () => void {
  return () => {
    let isEnded = false;
    let cleanUp: (() => void) | undefined;
    let retry: ReturnType<typeof setTimeout> | undefined;
    async function start() {
      const begin = await load().catch((error) => {
        if (!isEnded) retry = setTimeout(start, RETRY_MS);
        throw error;
      });
      if (!isEnded) cleanUp = begin();
    }
    void start();
    return () => {
      isEnded = true;
      clearTimeout(retry);
      cleanUp?.();
    };
  };
}
