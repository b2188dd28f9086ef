import { afterEach, beforeEach, vi } from 'vitest';
import { stubStorage } from '../../ui/core/store/storageForTests';
import { type StandInServer, startStandins } from './server';

/**
 * Prepares a unit test of page code: a simulated `localStorage`, and a `fetch` that sends the requests to the stand-ins for the
 * outside services. Import the tested module after this call.
 */
export async function openPageWithStandins(): Promise<StandInServer> {
  const standins = await startStandins();
  const webFetch = globalThis.fetch;
  stubStorage();
  vi.stubGlobal('fetch', (address: string, options?: RequestInit) =>
    address === 'services.json'
      ? Promise.resolve(Response.json(standins.services))
      : webFetch(address.replace(/^\/?api(?=\/)/, standins.address), {
          ...options,
          headers: { ...options?.headers, referer: 'http://page.test/' },
        }),
  );
  const { loadServices } = await import('../../ui/core/net/services');
  await loadServices();
  return standins;
}

/** Gives each test of a file a new page, with its own stand-ins and freshly imported modules. Returns the current stand-ins. */
export function openPageForEachTest(): () => StandInServer {
  let standins: StandInServer;
  beforeEach(async () => {
    vi.resetModules();
    standins = await openPageWithStandins();
  });
  afterEach(async () => {
    vi.unstubAllGlobals();
    await standins.close();
  });
  return () => standins;
}
