import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
beforeEach(async () => {
  standins = await openPageWithStandins();
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

test('a weather service that fails once is asked again at once, also when the marine service has answered', async () => {
  const { fetchPlaceForecasts } = await import('./fetchPlaceForecasts');
  standins.setFaults({ openMeteo: { status: 503 } });
  const result = fetchPlaceForecasts([{ lat: 47, lng: -8 }], false, new AbortController().signal);
  await vi.waitFor(() => expect(standins.requests).toHaveLength(2));
  standins.setFaults({ openMeteo: null });
  expect(await result).toBe(true);
  expect(standins.requests.map(({ service }) => service)).toEqual([
    'openMeteo',
    'openMeteoMarine',
    'openMeteo',
  ]);
});
