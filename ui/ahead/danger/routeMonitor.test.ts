import 'fake-indexeddb/auto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { openPageWithStandins } from '../../../tools/standins/testPage';

test('after "Refresh alerts" the watch knows within seconds of the gale that the refreshed forecast brings', async () => {
  const standins = await openPageWithStandins();
  const fair = { windKn: 10, gustKn: 13, windFromDeg: 270, pressureHpa: 1020, waveM: 1, waveS: 9 };
  const forecast = (values: typeof fair) =>
    standins.setFaults({ openMeteo: { weather: [{ values }] }, openMeteoMarine: { weather: [{ values }] } });
  forecast(fair);
  const { useUserRoutes } = await import('../../planning/routes/useUserRoutes');
  const { watchClosedStretches } = await import('../../planning/passage/useClosedLegs');
  const { useGribStack } = await import('../../weather/grib/files/useGribStack');
  const { fetchForecastAlong } = await import('../../routing/passage/forecastOnTheWay');
  const { activePassageInput } = await import('../../routing/passage/activePassageInput');
  const { simulatePassage } = await import('../../routing/passage/simulatePassage');
  const { startRouteWeatherMonitor, stopRouteWeatherMonitor } = await import('./routeMonitor');
  const { useRouteWatch } = await import('./useRouteWatch');
  void useGribStack.getState().restoreGribs();
  const { importRoute, setActiveRouteId } = useUserRoutes.getState();
  setActiveRouteId(
    importRoute('Biscay', [
      { id: 'a', lat: 47, lng: -7 },
      { id: 'b', lat: 46, lng: -7 },
    ]),
  );
  vi.stubGlobal('window', new EventTarget());
  const stopChecking = watchClosedStretches();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  startRouteWeatherMonitor();
  onTestFinished(async () => {
    stopRouteWeatherMonitor();
    stopChecking();
    vi.unstubAllGlobals();
    await standins.close();
  });
  const verdict = () => useRouteWatch.getState().findings?.judged.verdict;
  await vi.waitFor(() => expect(verdict()).toBe('GO'));
  vi.useRealTimers(); // the regular checks end, so that only the refreshed forecast can cause one

  forecast({ ...fair, windKn: 50, gustKn: 65, waveM: 6 });
  const passage = activePassageInput(Date.now());
  if (passage)
    await fetchForecastAlong(simulatePassage(passage), passage.onHand, Date.now(), { isForced: true });
  await vi.waitFor(() => expect(verdict()).toBe('WAIT'));
});
