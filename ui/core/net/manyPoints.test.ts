import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS } from '../../../common/utcTime';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
let fetchManyPoints: typeof import('./manyPoints')['fetchManyPoints'];

beforeEach(async () => {
  vi.resetModules();
  standins = await openPageWithStandins();
  ({ fetchManyPoints } = await import('./manyPoints'));
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  await standins.close();
});

const atlantic = Array.from({ length: 130 }, (_, i) => ({ lat: 30 + (i % 10), lng: -50 + i / 10 }));

test('many points are requested by the hundred and returned in the same order', async () => {
  const onProgress = vi.fn();
  const variables = {
    weather: ['wind_speed_10m'],
    marine: ['wave_height', 'ocean_current_velocity'],
    days: 2,
  };
  const series = await fetchManyPoints(atlantic, variables, undefined, onProgress);
  expect(standins.requests.map(({ service }) => service)).toEqual([
    'openMeteo',
    'openMeteoMarine',
    'openMeteo',
    'openMeteoMarine',
  ]);
  expect(series.map(({ lat, lng }) => ({ lat, lng }))).toEqual(atlantic);
  const [alone] = await fetchManyPoints([atlantic[117] as never], variables); // one of the second hundred
  expect(series[117]).toEqual({ ...alone, fetchedAt: expect.any(Number) });
  expect(alone?.times).toHaveLength(48);
  expect(Object.keys(alone?.values ?? {})).toEqual([
    'wind_speed_10m',
    'wave_height',
    'ocean_current_velocity',
  ]);
  expect(onProgress.mock.lastCall).toEqual([{ done: 130, total: 130 }]);
});

test('past days are included on request', async () => {
  const [series] = await fetchManyPoints(atlantic.slice(0, 1), { weather: ['cape'], days: 1, pastDays: 1 });
  expect(series?.times).toHaveLength(48);
  expect(series?.times[0]).toBe(new Date().setUTCHours(0, 0, 0, 0) - DAY_MS);
});

test('waves on land are null, and a longitude beyond 180 degrees is normalised for the request', async () => {
  const points = [
    { lat: 47, lng: 2 },
    { lat: -18, lng: 182 },
  ];
  const [land, fiji] = await fetchManyPoints(points, { marine: ['wave_height'], days: 1 });
  expect(land?.values.wave_height).toEqual(Array(24).fill(null));
  expect(fiji).toMatchObject({
    lng: 182,
    values: { wave_height: expect.arrayContaining([expect.any(Number)]) },
  });
});

test('values are separated by model only at points where several models have data', async () => {
  const points = [
    { lat: 47, lng: -8 },
    { lat: 15, lng: -50 },
  ];
  const models = ['icon_eu', 'gfs_seamless'];
  const [biscay, trades] = await fetchManyPoints(points, { weather: ['pressure_msl'], models, days: 1 });
  expect(Object.keys(biscay?.byModel ?? {})).toEqual(models);
  expect(biscay?.values).toEqual(biscay?.byModel.icon_eu);
  expect(trades?.byModel).toEqual({});
  expect(trades?.values.pressure_msl?.[0]).toBeGreaterThan(1000);
});

/** Makes timers of about a minute fire at once. All others stay real, because the test's connections need them. */
function skipMinutes() {
  const start = setTimeout;
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(((then: () => void, ms = 0) => {
    const isMinute = ms > 50_000 && ms < 70_000;
    if (isMinute) vi.setSystemTime(Date.now() + ms);
    return start(then, isMinute ? 0 : ms);
  }) as typeof setTimeout);
}

test('a request refused for a minute is repeated after it', async () => {
  standins.setFaults({ openMeteo: { limit: 'Minutely', times: 1 } });
  skipMinutes();
  const startedAt = Date.now();
  const [series] = await fetchManyPoints(atlantic.slice(0, 1), { weather: ['cape'] });
  expect(series).toBeDefined();
  expect(Date.now() - startedAt).toBeGreaterThan(59_000);
  expect(standins.requests).toHaveLength(2);
});

test.each([
  [{ limit: 'Hourly' }, /limit for this hour/],
  [{ limit: 'Daily' }, /limit for today/],
  [{ status: 503 }, /told to fail/],
  [{ cut: true }, /No connection/],
] as const)('the error says why there are no data: %o', async (fault, message) => {
  standins.setFaults({ openMeteo: fault });
  await expect(fetchManyPoints(atlantic, { weather: ['cape'] })).rejects.toThrow(message);
});
