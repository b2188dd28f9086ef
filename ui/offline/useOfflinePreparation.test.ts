import 'fake-indexeddb/auto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { stubCaches } from '../../common/cachesForTests';
import { HOUR_MS } from '../../common/utcTime';
import { openPageWithStandins } from '../../tools/standins/testPage';

test('a prepared boat has forecasts of the last half hour, and in the season the cyclone advisories', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2027, 0, 10, 12) });
  const standins = await openPageWithStandins();
  stubCaches();
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ usage: 0, quota: 1e9 }) } });
  onTestFinished(async () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    await standins.close();
  });
  const { useOfflinePreparation } = await import('./useOfflinePreparation');
  const { cachedForecasts } = await import('../core/net/forecastCache');
  const { useUserRoutes } = await import('../planning/routes/useUserRoutes');
  useUserRoutes.getState().importRoute('Tonga', [
    { id: 'a', lat: -20.5, lng: -177 },
    { id: 'b', lat: -20, lng: -177 },
  ]);
  const prepare = async () => {
    const { routes } = useUserRoutes.getState();
    await useOfflinePreparation.getState().prepare({ routes, choose: async () => 'none' });
    expect(useOfflinePreparation.getState().missing).toEqual([]);
    return Math.max(...cachedForecasts().map(({ fetchedAt }) => Date.now() - fetchedAt));
  };
  await prepare();
  expect(standins.requests.filter(({ service }) => service === 'cyclones')).toHaveLength(5);
  vi.setSystemTime(Date.now() + 0.6 * HOUR_MS);
  expect(await prepare()).toBeLessThan(0.5 * HOUR_MS);
});
