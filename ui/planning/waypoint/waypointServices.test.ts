import { beforeEach, expect, test, vi } from 'vitest';

const requests: string[] = [];
let reply: () => Promise<Response>;

/** Loads the modules anew with these stored keys. */
async function loadServices(
  keys: Record<string, string> = {
    'brivanta-owm-api-key': ' se/cret ',
    'brivanta-worldtides-api-key': 'hush',
  },
) {
  vi.resetModules();
  vi.stubGlobal('localStorage', { getItem: (key: string) => keys[key] ?? null });
  const { fetchUvIndex } = await import('./uvIndex');
  const tides = await import('./worldTides');
  const { listServiceErrors } = await import('../../core/net/serviceStatus');
  return { fetchUvIndex, ...tides, listServiceErrors };
}

beforeEach(() => {
  requests.length = 0;
  vi.stubGlobal('fetch', (address: string) => {
    requests.push(address);
    return reply();
  });
});

const tides = {
  responseDatum: 'MSL',
  station: null,
  extremes: [
    { dt: 1000, height: 4.614, type: 'High' },
    { dt: 2000, height: -1.2, type: 'Low' },
    { dt: 3000, height: 4.5, type: 'High' },
  ],
};

test('waypoints close together share one request for tides, which asks for heights above chart datum', async () => {
  const { fetchWorldTides, nextHighTide, nextLowTide } = await loadServices();
  reply = async () => Response.json(tides);
  const [answer] = await Promise.all([fetchWorldTides(43.211, 5.37), fetchWorldTides(43.213, 5.374)]);
  await fetchWorldTides(43.21, 5.37);
  expect(requests).toEqual([
    'https://www.worldtides.info/api/v3?extremes&datum=CD&lat=43.21&lon=5.37&key=hush&days=2',
  ]);
  if (!answer) return expect.fail('no tides');
  expect(answer.datum).toBe('MSL'); // mean sea level, where the station has no chart datum
  expect(nextHighTide(answer, 999_999)?.height).toBe(4.61);
  expect(nextHighTide(answer, 1_000_000)?.dt).toBe(3000);
  expect(nextLowTide(answer, 2_000_000)).toBeNull();
});

test.each([
  {
    fault: 'refuses the key',
    answer: async () => Response.json({ cod: 401, message: 'se/cret' }, { status: 401 }),
    errors: ['HTTP 401'],
  },
  {
    fault: 'is out of reach',
    answer: () => Promise.reject(new Error('GET /?appid=se/cret')),
    errors: ['Connection failed'],
  },
  {
    fault: 'has no value for the place',
    answer: async () => Response.json({ current: { dt: 1 } }),
    errors: [],
  },
])(
  'if the service $fault there is no UV index, and no error message contains the key',
  async ({ answer, errors }) => {
    const { fetchUvIndex, listServiceErrors } = await loadServices();
    reply = answer;
    expect(await fetchUvIndex(47, -3)).toBeNull();
    expect(requests[0]).toContain('appid=se%2Fcret&');
    expect(listServiceErrors().map(({ message }) => message)).toEqual(errors);
    reply = async () => Response.json({ current: { uvi: 5.6 } });
    expect(await fetchUvIndex(48, -3)).toBe(5.6);
  },
);

test('without a key no request is sent', async () => {
  const { fetchUvIndex, fetchWorldTides } = await loadServices({ 'brivanta-owm-api-key': '  ' });
  expect([await fetchUvIndex(47, -3), await fetchWorldTides(47, -3)]).toEqual([null, null]);
  expect(requests).toEqual([]);
});
