import { vi } from 'vitest';

const addressOf = (request: Request | string) => (typeof request === 'string' ? request : request.url);

/** A page's response caches in memory, for unit tests: by cache, then by address. */
export function stubCaches(): Map<string, Map<string, Response>> {
  const stores = new Map<string, Map<string, Response>>();
  const open = (name: string) => {
    const entries = stores.get(name) ?? new Map<string, Response>();
    stores.set(name, entries);
    const put = async (request: Request | string, answer: Response) => {
      entries.delete(addressOf(request));
      entries.set(addressOf(request), answer);
    };
    const add = async (request: Request) => {
      const answer = await fetch(request);
      if (!answer.ok) throw new TypeError('Request failed');
      return () => put(request, answer);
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
        const answer = entries.get(addressOf(request));
        if (answer) return answer.clone();
      }
    },
  });
  return stores;
}
