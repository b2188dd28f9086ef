const BUSY_MS = 30;

/**
 * Returns a function that yields to the event loop during a long calculation, so that clicks, drawing and cancelling
 * get their turn. Await it often: it only yields when the calculation has run for 30 ms since the last time.
 */
export function breather(): () => Promise<void> | undefined {
  let busySinceMs = Date.now();
  return () => {
    if (Date.now() - busySinceMs < BUSY_MS) return;
    return new Promise((resolve) => {
      setTimeout(() => {
        busySinceMs = Date.now();
        resolve();
      });
    });
  };
}
