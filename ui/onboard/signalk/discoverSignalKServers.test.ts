import { afterEach, expect, test, vi } from 'vitest';
import { discoverSignalKServers } from './discoverSignalKServers';

afterEach(() => vi.unstubAllGlobals());

test.each([
  {
    page: 'https://boat.example/',
    found: ['Boat https://boat.example 443', 'Laptop http://localhost:3000 3000'],
  },
  { page: 'http://localhost:3000/brivanta/', found: ['Laptop http://localhost:3000 3000'] },
])('a page at $page finds $found', async ({ page, found }) => {
  vi.stubGlobal('location', new URL(page));
  const servers: Record<string, string> = {
    'https://boat.example': 'Boat',
    'http://localhost:3000': 'Laptop',
  };
  vi.stubGlobal('fetch', async (address: string) => {
    const id = servers[address.replace('/signalk', '')];
    return id
      ? Response.json({ server: { id, version: '2.1.0' } })
      : Promise.reject(new TypeError('refused'));
  });
  const discovered = await discoverSignalKServers();
  expect(discovered.map(({ name, url, port }) => `${name} ${url} ${port}`)).toEqual(found);
});
