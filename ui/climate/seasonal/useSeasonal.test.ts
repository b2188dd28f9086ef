/*
 * Runs `loadSeasonal` against mocks of the service, the call count, the browser's database and the
 * published files, then checks its return value, the requests sent and the store. The cache of
 * places and the list of recent requests belong to the imported module and outlive each test, so
 * the tests depend on their order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { apiCallsToday } from '../../core/net/apiCount';
import { ask } from '../../core/net/ask';
import { fetchClimateJson } from '../climateFiles';
import { monthOfText } from './seasonal';
import { loadSeasonal, useSeasonal } from './useSeasonal';

vi.mock('../../core/net/ask');
vi.mock('../../core/net/apiCount', () => ({ apiCallsToday: vi.fn(() => 0), apiDailyLimit: () => 10_000 }));
vi.mock('../../core/store/keyValueStore', () => ({ kvGet: async () => null, kvUpdate: async () => {} }));
vi.mock('../climateFiles', () => ({ fetchClimateJson: vi.fn(async () => null) }));
// Without land every node counts as near water, so the numbers of places below follow from the
// grids alone.
vi.mock('../../../common/land/landTest', () => ({ isLand: () => false }));

/**
 * At 2.5° this view has 4 rows of 5 nodes. These 20 places fit into one request, so a single load
 * completes it.
 */
const biscay = { south: 43, west: -10, north: 49, east: 0, zoom: 7 };
const fiji = { south: -20, west: 175, north: -15, east: 182, zoom: 7 };
const load = (view: typeof biscay) => loadSeasonal(view, 'wind', new AbortController().signal);

/** Makes the service return two months, beginning with `first`. `isOld` simulates a cached response. */
const mockService = (first: string, isOld = false) =>
  vi.mocked(ask).mockImplementation(async (_, path) => {
    const count = /latitude=([^&]*)/.exec(path)?.[1]?.split(',').length ?? 0;
    // One point for each latitude requested, because `loadSeasonal` discards a response whose
    // number of points differs from the number of places.
    const points = Array.from({ length: count }, () => ({ wind: [1, 2], sst: [1, 2], mslp: [1, 2] }));
    const months = [monthOfText(first), monthOfText(first) + 1];
    return { phase: 'ready', value: { months, points }, fetchedAt: Date.now(), isOld };
  });
const issue = () => useSeasonal.getState().forecast?.issue;

afterEach(() => vi.useRealTimers());

test('a cached response with last month’s forecast doesn’t replace newer data of another sea, and is requested again', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-12-24'), toFake: ['Date'] });
  mockService('2026-12');
  expect(await load(biscay)).toBe(true);
  mockService('2026-11', true);
  expect(await load(fiji)).toBe(false);
  expect(issue()).toBe(monthOfText('2026-11'));
  vi.mocked(ask).mockClear();
  expect(await load(biscay)).toBe(true);
  // The November response was shown for Fiji but didn't enter the cache, so December's places are
  // still there.
  expect(issue()).toBe(monthOfText('2026-12'));
  expect(ask).not.toHaveBeenCalled();
});

test('an ocean loads in one request and is refined minute by minute, until half of the day’s quota is spent', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-12-24'), toFake: ['Date', 'performance'] });
  mockService('2026-12');
  const counts = async () => {
    vi.mocked(ask).mockClear();
    expect(await load({ south: -30, west: -150, north: 30, east: -90, zoom: 4 })).toBe(false);
    return vi.mocked(ask).mock.calls.map(([, path]) => /latitude=([^&]*)/.exec(path)?.[1]?.split(',').length);
  };
  // The 10° grid has 49 nodes, all of them also in the 5° grid of 169. The first request takes the
  // 49 and fills up with 51 finer ones.
  expect(await counts()).toEqual([100]); // as many places as fit into a request
  vi.advanceTimersByTime(60_000);
  expect(await counts()).toEqual([50]); // the places that are added each minute
  expect(await counts()).toEqual([]);
  vi.advanceTimersByTime(60_000);
  vi.mocked(apiCallsToday).mockReturnValue(6000);
  expect(await counts()).toEqual([]);
  expect(useSeasonal.getState().missingPlaces).toBe(13 * 13 - 150); // the finest grid has 13 rows of 13 nodes here
});

test('requests for many seas leave part of the quota for the weather forecast, and a sea without data is reported', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-12-24'), toFake: ['Date', 'performance'] });
  mockService('2026-12');
  vi.mocked(apiCallsToday).mockReturnValue(0);
  // Two hours later, the requests of the earlier tests no longer count towards the hourly limit.
  vi.advanceTimersByTime(7_200_000);
  vi.mocked(ask).mockClear();
  for (let west = -180; west < 180; west += 30)
    await load({ south: -60, north: -40, west, east: west + 20, zoom: 6 });
  const places = vi.mocked(ask).mock.calls.map(([, path]) => path.split('&')[0]?.split(',').length ?? 0);
  // Each view needs 9 × 9 = 81 places. Eight views take 648, the ninth gets the remaining 52, and
  // the last three get none, hence the failed state below.
  expect(places.reduce((sum, count) => sum + count, 0)).toBe(700); // the limit for an hour
  expect(useSeasonal.getState()).toMatchObject({ forecast: null, state: { phase: 'failed' } });
});

test('a file published while the page is open is used when it is newer', async () => {
  vi.useFakeTimers({ now: Date.parse('2027-01-10'), toFake: ['Date'] });
  const file = {
    variable: 'wind',
    issue: monthOfText('2027-01'),
    months: [],
    stepDeg: 2.5,
    widestDeg: 2.5,
    places: [],
  };
  vi.mocked(fetchClimateJson).mockImplementation(async (path) =>
    path.endsWith('manifest.json') ? { latest: '2027-01', issues: [] } : file,
  );
  expect(await load(biscay)).toBe(true);
  expect(useSeasonal.getState()).toMatchObject({ isPublished: true, forecast: file });
});
