/*
 * Calls the relay's route handler directly, without a server, while a stubbed `fetch` plays the
 * outside service. `tile` turns a path into the request that the handler reads and gives back its
 * answer. The first table covers what the service may answer, the second the requests that must be
 * refused before anything is fetched, and the last test the charts that need the sailor's key. The
 * addresses come from the real configuration, so a change there can fail these tests.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { TILE_RELAY_PATH, withOwnKey } from '../../common/tileRelay';
import outsideServices from '../../config/services.json';
import type { Host } from '../localService';
import type { LoopbackRequest } from '../loopbackServer';
import { service } from './tileRelay';

afterEach(() => vi.unstubAllGlobals());

/**
 * The host `page` is there only because `URL` needs a complete address. Parsing splits off the
 * query, in which `withOwnKey` puts the key.
 */
const tile = (path: string, site = 'same-origin') => {
  const { pathname, searchParams } = new URL(TILE_RELAY_PATH + path, 'http://page');
  const query = Object.fromEntries(searchParams);
  const request = { path: pathname, query, headers: { 'sec-fetch-site': site } };
  return service({ outsideServices } as unknown as Host).routes?.[TILE_RELAY_PATH]?.(
    request as unknown as LoopbackRequest,
  );
};

// A 404 becomes an empty image. The login page has status 200, so only its content type gives it
// away.
test.each([
  ['a tile', 200, new Response('mark', { headers: { 'content-type': 'image/png' } })],
  ['a tile that the service doesn’t have', 200, new Response('', { status: 404 })],
  ['an error of the service', 502, new Response('', { status: 503 })],
  ['a harbour’s login page', 502, new Response('Welcome', { headers: { 'content-type': 'text/html' } })],
])(
  '%s is answered with status %i, so that a failure doesn’t look like water without marks',
  async (_, status, response) => {
    const network = vi.fn(async () => response);
    vi.stubGlobal('fetch', network);
    expect(await tile('seamarkTiles/9/256/178')).toMatchObject({ status });
    expect(network).toHaveBeenCalledWith(
      'https://tiles.openseamap.org/seamark/9/256/178.png',
      expect.anything(),
    );
  },
);

// Each row has one flaw: the first path is valid, for example, so only the `sec-fetch-site` header
// can cause its 403.
test.each([
  ['another page', 'seamarkTiles/9/256/178', 'cross-site', 403],
  ['an invalid path', 'seamarkTiles/9/256/178.5', 'same-origin', 404],
  ['a SHOM chart without a key', 'shomWms/9/256/178', 'same-origin', 404],
  ['a service without tiles', 'nominatim/9/256/178', 'same-origin', 404],
])('%s causes no request to a service', async (_, path, site, status) => {
  const network = vi.fn();
  vi.stubGlobal('fetch', network);
  expect(await tile(path, site)).toMatchObject({ status });
  expect(network).not.toHaveBeenCalled();
});

test('a SHOM chart is requested with the sailor’s key and not cached by the browser, and an error message isn’t relayed as a tile', async () => {
  const network = vi.fn(
    async (_: string) => new Response('chart', { headers: { 'content-type': 'image/png' } }),
  );
  vi.stubGlobal('fetch', network);
  expect(await tile(withOwnKey('shomWms/1/0/0', 'a/b'))).toMatchObject({
    status: 200,
    headers: { 'Cache-Control': 'no-store' },
  });
  const requested = new URL(network.mock.calls[0]?.[0] ?? '');
  // The slash in the key must be encoded, or `a/b` would become two parts of the path.
  expect(requested.pathname).toBe('/a%2Fb/wms/r');
  // The north-western quarter of the world.
  const box = requested.searchParams
    .get('bbox')
    ?.split(',')
    .map((metres) => Math.round(Number(metres)));
  // West, south, east and north in Web Mercator metres, which run from -20,037,508 to 20,037,508.
  // Zoom 1 has 2 × 2 tiles, so column 0 ends at 0 in the east and row 0 at 0 in the south.
  expect(box).toEqual([-20_037_508, 0, 0, 20_037_508]);

  // The status is 200 here too, so the relay must go by the content type.
  network.mockResolvedValue(new Response('<ServiceException/>', { headers: { 'content-type': 'text/xml' } }));
  expect(await tile(withOwnKey('shomWms/1/0/0', 'old'))).toMatchObject({ status: 502 });
});
