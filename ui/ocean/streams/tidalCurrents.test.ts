import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../../../common/cachesForTests';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

const NOON = Date.parse('2026-06-12T12:00Z');

let standins: StandInServer;
beforeEach(async () => {
  // The British station list lives in a module variable. Without this reset, a list loaded by one
  // test would spare the next one its request and change what that test sees.
  vi.resetModules();
  stubCaches();
  standins = await openPageWithStandins();
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

/**
 * Importing inside the function picks up the module instance made after the reset. Calls within
 * one test share that instance, and so its loaded stations.
 */
const streams = async (lat: number, lng: number, timeMs = NOON) =>
  (await import('./tidalCurrents')).fetchTidalCurrents({ lat, lng }, timeMs);

test('American stations give the current at their uppermost depth, also where only slacks and maxima are predicted', async () => {
  const answer = await streams(40.15, -73.95);
  if (answer.phase !== 'ready') throw new Error(answer.phase);
  expect(answer.value.map(({ station }) => station.name)).toEqual(['Stand-in Narrows', 'Stand-in Inlet']);
  for (const { predictions } of answer.value) {
    expect(predictions).toHaveLength(48); // every half hour of the day
    expect(predictions[0]?.time).toBe(Date.parse('2026-06-12T00:00Z'));
    // With precision 0 the difference must be below 0.5, so a peak between 2.5 and 3.5 knots
    // passes.
    expect(Math.max(...predictions.map(({ speed }) => speed))).toBeCloseTo(3, 0);
  }
  // The service numbers the depths of a station. Here 2 is the uppermost.
  expect(standins.requests.some(({ path }) => path.includes('STA0001') && path.includes('bin=2'))).toBe(true);
});

test('British streams need the sailor’s API key, which never appears in a URL', async () => {
  const race = async () => {
    const answer = await streams(50.6, -1.5);
    const series = answer.phase === 'ready' ? answer.value : [];
    return series.find(({ station }) => station.name === 'Stand-in Race')?.predictions;
  };
  // Without a key the British source counts as "nothing" and is not asked. The key is checked at
  // each call, so storing it below takes effect without a new import.
  expect(await race()).toBeUndefined();
  localStorage.setItem('brivanta-ukho-api-key', 'secret');
  // If the station is missing, the maximum of an empty list is -Infinity, which fails here.
  expect(Math.max(...((await race()) ?? []).map(({ speed }) => speed))).toBeCloseTo(2.9, 0);
  // Routing gets them as well, also on the second day and between the service's hourly values.
  const { streamsAlongWays } = await import('./streamsAlongWays');
  const { flowAt } = await import('./streamField');
  const way = [-1.7, -1.5].map((lng) => ({ lat: 50.65, lng }));
  const { table } = await streamsAlongWays([way], NOON, 10, new AbortController().signal);
  expect(table && flowAt(table, 50.65, -1.6, NOON + DAY_MS + 0.5 * HOUR_MS)?.name).toBe('Stand-in Race');
  // Checked last, so that the log also holds the requests made for routing.
  expect(standins.requests.some(({ path }) => path.includes('secret'))).toBe(false);
});

test('a British station that sends -9999 for "none" has no stream', async () => {
  localStorage.setItem('brivanta-ukho-api-key', 'secret');
  // Kept before stubbing, as the stub would otherwise call itself for the station list.
  const send = fetch;
  vi.stubGlobal('fetch', (address: string, init: RequestInit) =>
    address.includes('TidalStreamRates')
      ? Promise.resolve(Response.json([{ DateTime: '2026-06-12T12:00:00', Speed: -9999, Bearing: 0 }]))
      : send(address, init),
  );
  const answer = await streams(50.6, -1.5);
  const series = answer.phase === 'ready' ? answer.value : [];
  // The station itself is still found, but its one rate is dropped as impossible, and a station
  // with an empty list of predictions is left out of the series.
  expect(series.map(({ station }) => station.name)).not.toContain('Stand-in Race');
});

test('a failing service is reported as failed, but the built-in tidal streams of French channels are still found', async () => {
  standins.setFaults({ noaaTides: { status: 503 } });
  expect((await streams(40.15, -73.95)).phase).toBe('failed');
  // The French streams are computed without a request, and one source with data is enough for
  // "ready".
  expect((await streams(48.4, -4.8)).phase).toBe('ready');
});

test('a failed request for predictions is reported as failed, not as slack water', async () => {
  // Loads the stations while the service still works, so that the fault hits the predictions of
  // the next day.
  await streams(40.15, -73.95);
  standins.setFaults({ noaaTides: { status: 503 } });
  expect((await streams(40.15, -73.95, NOON + DAY_MS)).phase).toBe('failed');
  const { streamsAlongWays } = await import('./streamsAlongWays');
  const along = (lng: number) => {
    const way = [40, 40.5].map((lat) => ({ lat, lng }));
    return streamsAlongWays([way], NOON + DAY_MS, 10, new AbortController().signal);
  };
  expect(await along(-73.9)).toMatchObject({ isIncomplete: true });
  expect(await along(-30)).toEqual({ table: null, isIncomplete: false }); // no station is near
});

test('the British streams on a drawn route are those of a routing run, and are fetched once', async () => {
  localStorage.setItem('brivanta-ukho-api-key', 'secret');
  const { fetchStreamsAlong, streamsAlongWays, usePredictedStreams } = await import('./streamsAlongWays');
  const way = [-1.7, -1.5].map((lng) => ({ lat: 50.65, lng }));
  const [departureMs, arrivalMs] = [NOON + DAY_MS, NOON + DAY_MS + 3 * HOUR_MS];
  await fetchStreamsAlong(way, { departureMs, arrivalMs, nowMs: NOON });
  const { series } = usePredictedStreams.getState();
  expect(series.map(({ station }) => station.name)).toContain('Stand-in Race');
  const { length } = standins.requests;
  await fetchStreamsAlong(way, { departureMs, arrivalMs, nowMs: NOON + HOUR_MS });
  expect(standins.requests).toHaveLength(length);
  const { table } = await streamsAlongWays([way], departureMs, 3, new AbortController().signal);
  // The comparison includes the order of the names, not just their presence.
  expect(table?.names).toEqual(series.map(({ station }) => station.name));
});

test('the American streams on a drawn route are fetched once, also for later departures of the week', async () => {
  const { fetchStreamsAlong, knownStreams, usePredictedStreams } = await import('./streamsAlongWays');
  const { flowAt } = await import('./streamField');
  const way = [40, 40.15].map((lat) => ({ lat, lng: -73.9 }));
  const onTheWay = (day: number) => {
    const departureMs = NOON + day * DAY_MS;
    return { departureMs, arrivalMs: departureMs + 3 * HOUR_MS, nowMs: NOON };
  };
  await fetchStreamsAlong(way, onTheWay(1));
  const { length } = standins.requests;
  await fetchStreamsAlong(way, onTheWay(5));
  expect(standins.requests).toHaveLength(length);
  const { series } = usePredictedStreams.getState();
  const departure = onTheWay(5).departureMs + 600_000; // not at a full half-hour
  const table = knownStreams(way, departure, departure + 12 * HOUR_MS, series);
  const rates = Array.from({ length: 12 }, (_, hour) => {
    const flow = table && flowAt(table, 40.1, -73.9, departure + hour * HOUR_MS);
    // A missing table or flow counts as 0 knots, so the check below fails if the known series do
    // not cover this departure.
    return Math.hypot(flow?.northKn ?? 0, flow?.eastKn ?? 0);
  });
  expect(Math.max(...rates)).toBeGreaterThan(2.5);
});
