import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../../../common/cachesForTests';
import { forecastsQuery, marinesQuery } from '../../../common/pointForecastRequests';
import { API_CACHE, CACHED_AT } from '../../../common/responseCaches';
import { DAY_MS } from '../../../common/utcTime';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
let stores: ReturnType<typeof stubCaches>;

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setUTCHours(12, 0, 0, 0) });
  stores = stubCaches();
  standins = await openPageWithStandins();
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await standins.close();
});

async function startProgram() {
  vi.resetModules();
  await (await import('./services')).loadServices();
  return { ...(await import('./pointForecast')), ...(await import('./forecastCache')) };
}

const storedUrls = () => [...(stores.get(API_CACHE)?.keys() ?? [])];
/** Two fixed places of a way and the boat's own, which is another one each time. */
const placesOnDay = (day: number) => [40, 41, 50 + day / 4].map((lat) => ({ lat, lng: -30 }));

test('after a month at sea a last forecast of each place is stored, and none that has expired', async () => {
  const program = await startProgram();
  for (let day = 0; day < 30; day++) {
    vi.setSystemTime(Date.now() + DAY_MS);
    await program.fetchForecastsTogether(placesOnDay(day));
    await expect.poll(() => storedUrls().filter((url) => url.includes(`=${50 + day / 4}&`))).toHaveLength(2);
  }
  await expect.poll(() => storedUrls().length).toBe(2 * (2 + 7)); // weather and sea
  const restarted = await startProgram();
  expect(await restarted.warmForecastCache()).toBe(2 + 7);
  for (const [key, forecast] of restarted.pointForecastCache)
    expect(forecast).toEqual(program.pointForecastCache.get(key));
});

test('what earlier versions have stored, all places of a way each time, is read until it expires', async () => {
  const { url: weather = '' } = standins.services.openMeteo ?? {};
  const { url: sea = '' } = standins.services.openMeteoMarine ?? {};
  const store = await caches.open(API_CACHE);
  const now = Date.now();
  for (let day = 0; day < 10; day++) {
    vi.setSystemTime(now - (9 - day) * DAY_MS);
    const places = placesOnDay(day);
    for (const url of [
      `${weather}/v1/forecast${forecastsQuery(places)}`,
      `${sea}/v1/marine${marinesQuery(places)}`,
    ])
      await store.put(
        url,
        new Response(await (await fetch(url)).text(), { headers: { [CACHED_AT]: `${Date.now()}` } }),
      );
  }
  const first = await startProgram();
  expect(await first.warmForecastCache()).toBe(2 + 7);
  expect(first.pointForecastCache.get('40,-30')).toMatchObject({ fetchedAt: now, seaFetchedAt: now });
  const second = await startProgram();
  await second.warmForecastCache();
  expect(second.pointForecastCache).toEqual(first.pointForecastCache);
});

test('a harbour near a way gets a forecast of its own', async () => {
  const { fetchForecastsTogether, fetchPointForecast } = await startProgram();
  await fetchForecastsTogether(placesOnDay(0));
  await expect.poll(() => storedUrls().length).toBe(2 * 3);
  await fetchPointForecast(40.1, -30);
  expect(standins.requests).toHaveLength(4);
});
