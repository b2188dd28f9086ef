import { expect, onTestFinished, test, vi } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { openPageForEachTest } from '../../../tools/standins/testPage';
import { forecastForTests } from '../../weather/at/forecastForTests';
import { newestParts } from './shareForecasts';

const standins = openPageForEachTest();

function announce(windKn: number, fault = {}) {
  const weather = [{ values: { windKn, gustKn: windKn } }];
  standins().setFaults({ openMeteo: { weather, ...fault }, openMeteoMarine: { weather, ...fault } });
}

/** A window with an active route of its own. */
async function openWindow(way: readonly LatLng[]) {
  vi.resetModules();
  await (await import('../../core/net/services')).loadServices();
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { activePassageInput } = await import('./activePassageInput');
  const { simulatePassage } = await import('./simulatePassage');
  const { fetchForecastAlong, useWayForecast } = await import('./forecastOnTheWay');
  onTestFinished((await import('./shareForecasts')).shareForecasts());
  const waypoints = way.map((place, i) => ({ ...place, id: String(i) }));
  useUserRoutes.getState().setActiveRouteId(useUserRoutes.getState().importRoute('', waypoints));
  const planned = () => activePassageInput(Date.now()) ?? expect.fail('no route');
  return {
    fetch: (options = {}) =>
      fetchForecastAlong(simulatePassage(planned()), planned().onHand, Date.now(), options),
    hasFailed: () => useWayForecast.getState().hasFailed,
    strongestWind: () =>
      Math.max(...simulatePassage(planned()).moments.map(({ weather }) => weather.wind?.value.speed ?? 0)),
  };
}

const WAY = [44, 45].map((lat) => ({ lat, lng: -20 }));
const NINE_MILES_EAST = WAY.map(({ lat }) => ({ lat, lng: -19.79 }));

test('what is fetched in one window, also anew, is known in the other, which asks for nothing', async () => {
  const [here, there] = [await openWindow(WAY), await openWindow(WAY)];
  announce(12);
  await here.fetch();
  await vi.waitFor(() => expect(there.strongestWind()).toBeCloseTo(12));
  await there.fetch();
  expect(standins().requests).toHaveLength(2); // both services, for one window
  announce(40);
  await here.fetch({ isForced: true });
  const { length } = standins().requests;
  await vi.waitFor(() => expect(there.strongestWind()).toBeCloseTo(40));
  expect(standins().requests).toHaveLength(length);
});

test('a calm that is fetched anew in one window hides no gale in the other until all of its own way has answered', async () => {
  const [here, there] = [await openWindow(WAY), await openWindow(NINE_MILES_EAST)];
  announce(40);
  await there.fetch();
  announce(12);
  await here.fetch({ isForced: true });
  announce(12, { status: 503 });
  await vi.waitFor(() => expect(there.hasFailed()).toBe(true));
  expect(there.strongestWind()).toBeCloseTo(40);
  announce(12);
  await here.fetch({ isForced: true });
  await vi.waitFor(() => expect(there.strongestWind()).toBeCloseTo(12));
});

test('of two forecasts for a place the newer wind and the newer sea are kept, whichever window has them', () => {
  const start = Date.UTC(2026, 5, 1);
  const at = (windKn: number, airHour: number, wavesM: number | null, seaHour: number) => ({
    ...forecastForTests({ lat: 44, lng: -20 }, start, () => ({ windKn, wavesM }), {
      fetchedAt: start + airHour * HOUR_MS,
    }),
    seaFetchedAt: start + seaHour * HOUR_MS,
  });
  const gale = at(45, 2, 2, 1);
  const calm = at(8, 1, 4, 3);
  for (const kept of [newestParts(gale, calm), newestParts(calm, gale)]) {
    expect([kept.hours[0]?.windSpeed, kept.seaHours?.wave_height?.[0]]).toEqual([45, 4]);
    expect([kept.fetchedAt, kept.seaFetchedAt]).toEqual([gale.fetchedAt, calm.seaFetchedAt]);
  }
  const withoutWaves = at(8, 4, null, 4);
  for (const kept of [newestParts(calm, withoutWaves), newestParts(withoutWaves, calm)])
    expect(kept).toMatchObject({ fetchedAt: withoutWaves.fetchedAt, seaHours: calm.seaHours });
  const withoutSea = { ...gale, seaHours: undefined, seaFetchedAt: undefined };
  expect(newestParts(withoutSea, calm)).toMatchObject({ hours: gale.hours, seaHours: calm.seaHours });
  expect(newestParts(gale, { ...gale })).toBe(gale);
});
