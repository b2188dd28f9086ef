/** Wraps background work for a feature's `session` whose code is loaded later, so that the window opens fast. */
export function beginLater(load: () => Promise<() => () => void>): () => () => void {
  return () => {
    let isEnded = false;
    let cleanUp: (() => void) | undefined;
    void load().then((begin) => {
      if (!isEnded) cleanUp = begin();
    });
    return () => {
      isEnded = true;
      cleanUp?.();
    };
  };
}
