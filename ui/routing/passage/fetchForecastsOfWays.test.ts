import { expect, test, vi } from 'vitest';
import { openPageForEachTest } from '../../../tools/standins/testPage';

const standins = openPageForEachTest();

test('around midnight the forecast of a way gets its last day, and is then not fetched again', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 11, 31, 23, 59, 59) });
  const { fetchForecastsOfWays } = await import('./forecastOnTheWay');
  const { cachedForecasts } = await import('../../core/net/forecastCache');
  const fetching = fetchForecastsOfWays([{ lat: 45, lng: -20 }]);
  await vi.waitFor(() => expect(standins().requests).toHaveLength(2));
  vi.setSystemTime(Date.UTC(2027, 0, 1, 0, 0, 5)); // the network is slow
  await fetching;
  expect(cachedForecasts()[0]?.hours.at(-1)?.time).toBe('2027-01-07T23:00');
  const { length } = standins().requests;
  vi.setSystemTime(Date.UTC(2027, 0, 1, 0, 10));
  await fetchForecastsOfWays([{ lat: 45, lng: -20 }]);
  expect(standins().requests).toHaveLength(length);
  vi.useRealTimers();
});
