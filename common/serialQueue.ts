/** Returns a function that runs async tasks one at a time, in the order of the calls. A failed task doesn't stop the next. */
export function serialQueue(): <T>(work: () => Promise<T>) => Promise<T> {
  let lastTask: Promise<unknown> = Promise.resolve();
  return (work) => {
    const result = lastTask.then(work);
    lastTask = result.catch(() => undefined);
    return result;
  };
}
