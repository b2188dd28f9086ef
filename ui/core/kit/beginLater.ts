/** A step of the session whose code is loaded after the chart, so that the window opens fast. */
export function beginLater(load: () => Promise<() => () => void>): () => () => void {
  return () => {
    let isOver = false;
    let end: (() => void) | undefined;
    void load().then((begin) => {
      if (!isOver) end = begin();
    });
    return () => {
      isOver = true;
      end?.();
    };
  };
}
