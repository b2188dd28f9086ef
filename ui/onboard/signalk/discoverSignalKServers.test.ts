import { afterEach, expect, test, vi } from 'vitest';
import { discoverSignalKServers } from './discoverSignalKServers';

afterEach(() => vi.unstubAllGlobals());

test('the server behind the page’s own web server is found first, and those that don’t respond are left out', async () => {
  vi.stubGlobal('location', new URL('https://boat.example/'));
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
  expect(await discoverSignalKServers()).toMatchObject([
    { name: 'Boat', host: 'boat.example', port: 443, url: 'https://boat.example' },
    { name: 'Laptop', host: 'localhost', port: 3000, url: 'http://localhost:3000' },
  ]);
});
