import { vi } from 'vitest';
import { type StandInServer, startStandins } from './server';

/** A small store as a page has it. */
export function stubLocalStorage(): Map<string, string> {
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => void kept.set(key, text),
    removeItem: (key: string) => void kept.delete(key),
  });
  return kept;
}

/** A page, for unit tests, whose outside services are the stand-ins. Import what is tested after it. */
export async function openPageWithStandins(): Promise<StandInServer> {
  const standins = await startStandins();
  const webFetch = globalThis.fetch;
  stubLocalStorage();
  vi.stubGlobal('fetch', (address: string, options?: RequestInit) =>
    address === 'services.json'
      ? Promise.resolve(Response.json(standins.services))
      : webFetch(address, { ...options, headers: { ...options?.headers, referer: 'http://page.test/' } }),
  );
  const { loadServices } = await import('../../ui/core/net/services');
  await loadServices();
  return standins;
}
