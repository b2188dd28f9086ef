import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../../../common/cachesForTests';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

const AREA = { south: 40, west: -20, north: 46, east: -14 };
const WANTED = { modelId: 'icon_seamless', days: 2 };

let standins: StandInServer;
let winds: typeof import('./memberWinds');

beforeEach(async () => {
  vi.resetModules();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 5, 1, 22) });
  stubCaches();
  standins = await openPageWithStandins();
  winds = await import('./memberWinds');
  await (await import('../../geo/land/loadLand')).ensureLandLoaded();
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await standins.close();
});

const fetchWinds = () => winds.fetchMemberWinds(AREA, WANTED, new AbortController().signal, () => {});

test('a failed request is repeated, so that old and new winds aren’t mixed; without the service the cached winds are returned', async () => {
  const first = Date.now();
  await fetchWinds();
  vi.setSystemTime(first + 2 * DAY_MS);
  standins.setFaults({ openMeteoEnsemble: { status: 503, times: 1 } });
  expect((await fetchWinds()).fetchedAt).toBe(first + 2 * DAY_MS);

  vi.setSystemTime(first + 3 * DAY_MS);
  standins.setFaults({ openMeteoEnsemble: { status: 503 } });
  expect((await fetchWinds()).fetchedAt).toBe(first + 2 * DAY_MS);
});

test('the forecasts fetched before midnight begin a day earlier than those fetched after it', async () => {
  const before = Date.now();
  let batchCount = 0;
  const { members, times, lattice } = await winds.fetchMemberWinds(
    AREA,
    WANTED,
    new AbortController().signal,
    () => {
      if (++batchCount === 1) vi.setSystemTime(before + 2.5 * HOUR_MS);
    },
  );
  const nodes = lattice.rows * lattice.columns;
  const knownHours = (node: number) =>
    Array.from(times).filter((_, hour) => !Number.isNaN(members[0]?.speed[hour * nodes + node]));
  expect(knownHours(0)[0]).toBe(Date.UTC(2026, 5, 1));
  expect(knownHours(nodes - 1)[0]).toBe(Date.UTC(2026, 5, 2));
  expect(times.length).toBe(72); // two days for each place, of which some begin a day later
});
