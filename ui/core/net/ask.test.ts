import * as v from 'valibot';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubCaches } from '../../../common/cachesForTests';
import { API_CACHE } from '../../../common/responseCaches';
import { DAY_MS } from '../../../common/utcTime';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';
import { lookUp } from '../i18n/texts';
import type { AnswerState } from './answer';

/**
 * Shared as one object on purpose: `ask` keeps its requests in flight by schema, so an equal
 * schema built a second time wouldn't join them.
 */
const Wind = v.pipe(
  v.object({ hourly: v.object({ windspeed_10m: v.array(v.number()) }) }),
  v.transform(({ hourly }) => hourly.windspeed_10m),
);
const wind = (lat: number) =>
  `/v1/forecast?latitude=${lat}&longitude=-8&hourly=windspeed_10m&forecast_days=1`;
const MINUTE_MS = 60_000;

let standins: StandInServer;
let stores: ReturnType<typeof stubCaches>;
/**
 * Only the types are imported statically. The modules themselves must load after the reset and the
 * stubs in `beforeEach`.
 */
let net: typeof import('./ask') & typeof import('./serviceStatus');

beforeEach(async () => {
  vi.resetModules();
  vi.useFakeTimers({ toFake: ['Date'] });
  stores = stubCaches();
  standins = await openPageWithStandins();
  // Both imports come from the same fresh set of modules, so `listServiceErrors` reads the list
  // that `ask` writes to.
  net = { ...(await import('./ask')), ...(await import('./serviceStatus')) };
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await standins.close();
});

const advanceClock = (ms: number) => vi.setSystemTime(Date.now() + ms);
/** The reason of a failure as the sailor reads it. */
const reasonOf = (answer: AnswerState) =>
  'reason' in answer && answer.reason ? lookUp(answer.reason, 'en') : '';
const failing = () => net.listServiceErrors().map(({ service, message }) => `${service}: ${message}`);

test.each([
  { fault: { cut: true }, message: 'Connection failed', reason: 'No connection to Open-Meteo.' },
  // The host's response when it has no connection.
  { fault: { status: 502 }, message: 'Connection failed', reason: 'No connection to Open-Meteo.' },
  { fault: { loginPage: true }, message: 'Connection failed', reason: 'No connection to Open-Meteo.' },
  {
    fault: { status: 503 },
    message: 'HTTP 503',
    reason: 'Open-Meteo answers: The stand-in was told to fail.',
  },
  {
    fault: { status: 200 },
    message: 'The stand-in was told to fail.',
    reason: 'Open-Meteo answers: The stand-in was told to fail.',
  },
  {
    fault: { limit: 'Daily' as const },
    message: 'HTTP 429 (day)',
    reason: 'Open-Meteo: limit for today reached. Try again after midnight UTC.',
  },
  { fault: { gaps: 1 }, message: 'no data', reason: 'Open-Meteo gives no usable answer.' },
])(
  'when the service fails, the last response is returned as stale for days, and without one the request fails: $fault',
  async ({ fault, message, reason }) => {
    // Can be compared exactly with the result, because the faked clock doesn't advance during the
    // request.
    const fetchedAt = Date.now();
    const first = await net.ask('openMeteo', wind(47), Wind);
    expect(first).toEqual({ phase: 'ready', value: expect.any(Array), fetchedAt, isOld: false });

    standins.setFaults({ openMeteo: fault });
    // Five days make the stored response stale, but leave it within the week in which it may still
    // be returned.
    advanceClock(5 * DAY_MS);
    for (const _ of ['first request', 'second request']) {
      expect(await net.ask('openMeteo', wind(47), Wind)).toEqual({ ...first, isOld: true });
    }
    // Nothing is stored for latitude 20, so there is no stale response to fall back on and the
    // failure itself comes through.
    const failed = await net.ask('openMeteo', wind(20), Wind);
    expect([failed.phase, reasonOf(failed)]).toEqual(['failed', reason]);
    // Several failed requests give a single entry, because they are reported under the same id.
    expect(net.listServiceErrors()).toMatchObject([{ service: 'open-meteo', label: 'Open-Meteo', message }]);

    standins.setFaults({ openMeteo: null });
    advanceClock(2 * MINUTE_MS);
    // The stored response is still stale here, so a request is sent, and its success takes the
    // service off the list.
    expect(await net.ask('openMeteo', wind(47), Wind)).toMatchObject({ phase: 'ready', isOld: false });
    expect(failing()).toEqual([]);
  },
);

// `requests` doesn't count the one that fills the cache, and `isOld: null` stands for a failed
// answer. Ages of 29 and 31 minutes lie on either side of the half hour for which a response is
// fresh.
test.each([
  { why: 'is returned without a request for half an hour', ageMs: 29 * MINUTE_MS, isOld: false, requests: 0 },
  {
    why: 'is replaced by a new one after more than half an hour',
    ageMs: 31 * MINUTE_MS,
    isOld: false,
    requests: 1,
  },
  { why: 'also serves a position nearby', lat: 47.1, ageMs: 29 * MINUTE_MS, isOld: false, requests: 0 },
  { why: 'is never used after a week', ageMs: 8 * DAY_MS, cut: true, isOld: null, requests: 1 },
])('a stored response $why', async ({ lat = 47, ageMs, isOld, requests, ...fault }) => {
  await net.ask('openMeteo', wind(47), Wind);
  // The fault is whatever the row has left, so the connection is cut only in the row with `cut`.
  standins.setFaults({ openMeteo: fault });
  advanceClock(ageMs);
  const answer = await net.ask('openMeteo', wind(lat), Wind);
  expect(answer).toMatchObject(isOld === null ? { phase: 'failed' } : { phase: 'ready', isOld });
  expect(standins.requests).toHaveLength(1 + requests);
});

test('if a service is slow, a stale response is returned first, and the new one follows', async () => {
  await net.ask('openMeteo', wind(47), Wind);
  // Must be longer than the 3000 ms after which `ask` falls back on the stale response: that one
  // comes at 3 s, the new one at about 3.5 s.
  standins.setFaults({ openMeteo: { delayMs: 3500 } });
  advanceClock(DAY_MS);
  const onNewer = vi.fn();
  const newestResult = net.ask('openMeteo', wind(47), Wind, { waitForNew: true });
  expect(await net.ask('openMeteo', wind(47), Wind, { onNewer })).toMatchObject({ isOld: true });
  expect(onNewer).not.toHaveBeenCalled();
  expect(await newestResult).toMatchObject({ isOld: false });
  expect(onNewer.mock.calls).toEqual([[await newestResult]]);
  // One request filled the cache; the two later calls shared the other.
  expect(standins.requests).toHaveLength(2);
});

test('a response that has crashed the page isn’t read again: the one before it is returned', async () => {
  const first = await net.ask('openMeteo', wind(47), Wind);
  advanceClock(DAY_MS);
  vi.stubGlobal('sessionStorage', localStorage);
  let storedAtCrash = '';
  const crash = () => {
    // A thrown error isn't a real crash: `read` catches it and restores the list. The list is
    // therefore copied while the response is being read, and put back after the simulated reload.
    storedAtCrash = sessionStorage.getItem('unfinished-answers') ?? '';
    throw new Error('The page has crashed');
  };
  // The schema runs on the stored response first, then on the fetched one, so the copy ends up
  // with the checksum of the new response. The stored one stays readable.
  await net.ask('openMeteo', wind(47), v.pipe(v.unknown(), v.transform(crash)));
  vi.resetModules(); // as after a reload
  sessionStorage.setItem('unfinished-answers', storedAtCrash);
  const { loadServices } = await import('./services');
  await loadServices();
  const { ask } = await import('./ask');
  expect(await ask('openMeteo', wind(47), Wind)).toEqual({ ...first, isOld: true });
  standins.setFaults({ openMeteo: { gaps: 0.5 } }); // another response
  expect(await ask('openMeteo', wind(47), v.unknown())).toMatchObject({ isOld: false });
});

test('a new response replaces one that was stored before the clock was set back', async () => {
  await net.ask('openMeteo', wind(47), Wind);
  // The stored response now lies five days in the future. It counts as stale, and its later date
  // must not let it win over the new one.
  advanceClock(-5 * DAY_MS);
  const answer = await net.ask('openMeteo', wind(47), Wind);
  expect(answer).toMatchObject({ fetchedAt: Date.now(), isOld: false });
});

test('a stored response without data counts as a failure once it is stale', async () => {
  const Storms = v.pipe(
    v.unknown(),
    v.transform((): string[] => []),
  );
  expect(await net.ask('openMeteo', wind(47), Storms)).toEqual({ phase: 'nothing' });
  standins.setFaults({ openMeteo: { cut: true } });
  // Succeeds despite the cut connection, because the empty response is still fresh and no request
  // is needed.
  expect(await net.ask('openMeteo', wind(47), Storms)).toEqual({ phase: 'nothing' });
  advanceClock(DAY_MS);
  expect(await net.ask('openMeteo', wind(47), Storms)).toMatchObject({ phase: 'failed' });
});

test('equal requests are sent only once, and cancelled when the last caller has cancelled', async () => {
  standins.setFaults({ openMeteo: { delayMs: 200 } });
  const first = new AbortController();
  const second = new AbortController();
  const third = new AbortController();
  const ask = (lat: number, { signal }: AbortController) => net.ask('openMeteo', wind(lat), Wind, { signal });
  const pending = [ask(47, first), ask(47, second), ask(20, third)];
  // The expectations are attached before the abort, so that the rejections are handled when they
  // occur.
  const cancelled = [0, 2].map((i) => expect(pending[i]).rejects.toThrow('gone'));
  await vi.waitFor(() => expect(standins.requests).toHaveLength(1));
  first.abort(new Error('gone'));
  third.abort(new Error('gone'));
  await Promise.all(cancelled);
  // The second caller still waits for the request it shares with the first, so that one goes on.
  expect(await pending[1]).toMatchObject({ phase: 'ready' });
  expect(standins.requests).toHaveLength(1);
  // A cancelled request isn't reported as a failure of the service.
  expect(failing()).toEqual([]);
});

test("the sailor's key is sent to its service and never stored", async () => {
  const tides = [
    '/api/v3?extremes&lat=47&lon=-3&key={key}',
    v.object({ extremes: v.array(v.unknown()) }),
  ] as const;
  expect(reasonOf(await net.ask('worldTides', ...tides))).toBe(
    'WorldTides needs a key of your own. Enter it in the settings.',
  );
  localStorage.setItem('brivanta-worldtides-api-key', ' hu/sh ');
  expect(await net.ask('worldTides', ...tides)).toMatchObject({ phase: 'ready' });
  // The key is trimmed and encoded, and the earlier call without a key has sent nothing.
  expect(standins.requests.map(({ path }) => path)).toEqual(['/api/v3?extremes&lat=47&lon=-3&key=hu%2Fsh']);
  // Responses are stored under the path with `{key}` still in it. The ending "sh" would show up in
  // both the plain and the encoded key.
  expect([...(stores.get(API_CACHE)?.keys() ?? [])].join()).not.toContain('sh');
  expect(await net.ask('llamaServer', '/search', v.unknown())).toMatchObject({ phase: 'failed' }); // has no address
});

test('when a service fails, its fallbacks are tried; an address in the settings comes first', async () => {
  const Elements = v.pipe(
    v.object({ elements: v.array(v.any()) }),
    v.transform(({ elements }) => elements.length),
  );
  // Another `east` makes another path, so the second question isn't answered from the first one's
  // stored response.
  const question = (east: number) => `?data=${encodeURIComponent(`nwr(48.00,-5.00,49.00,${east}.00);`)}`;
  standins.setFaults({ overpass: { status: 504 }, overpassKumi: { limit: 'Minutely' } });
  expect(await net.ask('overpass', question(-4), Elements)).toMatchObject({ phase: 'ready', isOld: false });
  expect(standins.requests.map(({ service }) => service)).toEqual([
    'overpass',
    'overpassKumi',
    'overpassMailRu',
  ]);
  // Failures of single candidates aren't reported as long as a later one answers.
  expect(failing()).toEqual([]);

  // The address belongs to a known fallback, which therefore moves to the front and answers with a
  // single request, the fourth in all.
  localStorage.setItem('brivanta-overpass-endpoint', standins.services.overpassCoffee?.url ?? '');
  expect(await net.ask('overpass', question(-3), Elements)).toMatchObject({ phase: 'ready' });
  expect(standins.requests.at(-1)?.service).toBe('overpassCoffee');
  expect(standins.requests).toHaveLength(4);
});
