const EVERY_MS = 30;

/**
 * Yields to clicks, drawing and cancelling during a long calculation. Await it often: it resolves at once until the
 * calculation has run for a while.
 */
export function breather(): () => Promise<void> | undefined {
  let since = Date.now();
  return () => {
    if (Date.now() - since < EVERY_MS) return;
    return new Promise((resolve) => {
      setTimeout(() => {
        since = Date.now();
        resolve();
      });
    });
  };
}
