/** Lets everybody who wants the same thing while it is being fetched wait for the one request. */
export function shareRequests<T>(): (key: string, request: () => Promise<T>) => Promise<T> {
  const running = new Map<string, Promise<T>>();
  return (key, request) => {
    const shared = running.get(key) ?? request().finally(() => running.delete(key));
    running.set(key, shared);
    return shared;
  };
}
