const EVERY_MS = 30;

/**
 * Lets a long calculation share its thread with clicks, drawing and cancelling. Await the answer often: it is over at
 * once until the calculation has run for a while.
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
