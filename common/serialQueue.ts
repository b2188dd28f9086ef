/**
 * Returns a function that runs async tasks one at a time, in the order of the calls. A failed task doesn't stop the next. With a `name`,
 * no other window runs one of that name meanwhile either, except outside secure contexts.
 */
export function serialQueue(name = ''): <T>(work: () => Promise<T>) => Promise<T> {
  let lastTask: Promise<unknown> = Promise.resolve();
  return async (work) => {
    const locks = name && globalThis.navigator?.locks;
    const result = lastTask.then(() => (locks ? locks.request(name, work) : work()));
    lastTask = result.catch(() => undefined);
    return result;
  };
}
