import { vi } from 'vitest';

const addressOf = (request: Request | string) => (typeof request === 'string' ? request : request.url);

/** Replaces the browser's `caches` by an in-memory version, for unit tests. Returns its responses by cache name and URL. */
export function stubCaches(): Map<string, Map<string, Response>> {
  const stores = new Map<string, Map<string, Response>>();
  const open = (name: string) => {
    const entries = stores.get(name) ?? new Map<string, Response>();
    stores.set(name, entries);
    const put = async (request: Request | string, response: Response) => {
      entries.delete(addressOf(request));
      entries.set(addressOf(request), response);
    };
    const add = async (request: Request) => {
      const response = await fetch(request);
      if (!response.ok) throw new TypeError('Request failed');
      return () => put(request, response);
    };
    return {
      put,
      match: async (request: Request | string) => entries.get(addressOf(request))?.clone(),
      keys: async (only?: string) =>
        Array.from(entries.keys(), (url) => ({ url })).filter(
          ({ url }) => only === undefined || url === only,
        ),
      delete: async (request: Request | string) => entries.delete(addressOf(request)),
      add: async (request: Request) => (await add(request))(),
      addAll: async (requests: Request[]) => {
        for (const store of await Promise.all(requests.map(add))) await store();
      },
    };
  };
  vi.stubGlobal('caches', {
    open: async (name: string) => open(name),
    has: async (name: string) => stores.has(name),
    keys: async () => [...stores.keys()],
    delete: async (name: string) => stores.delete(name),
    match: async (request: Request | string) => {
      for (const entries of stores.values()) {
        const response = entries.get(addressOf(request));
        if (response) return response.clone();
      }
    },
  });
  return stores;
}
