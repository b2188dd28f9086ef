import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../store/storageForTests';

const point = '/v1/forecast?latitude=47&longitude=-3&hourly=a,b';
let net: typeof import('./rateLimitedFetch') & typeof import('./apiCount');
/** Asks the weather service. */
const ask = (path: string, options?: import('./rateLimitedFetch').FetchOptions) =>
  net.rateLimitedFetch('openMeteo', path, options);
let sent: string[];
let answers: ((address: string) => Response | Promise<Response>)[];

beforeEach(async () => {
  vi.resetModules();
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 20, 12) });
  stubStorage();
  sent = [];
  answers = [];
  vi.stubGlobal('fetch', async (address: string) => {
    sent.push(address.replace('https://api.open-meteo.com', ''));
    return (answers.shift() ?? (() => new Response('{}')))(address);
  });
  net = { ...(await import('./rateLimitedFetch')), ...(await import('./apiCount')) };
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['latitude=47&longitude=-3&hourly=a,b', 1],
  ['latitude=47&longitude=-3&hourly=a,b,c,d&models=x,y,z&forecast_days=7', 1.2],
  ['latitude=1,2,3&longitude=1,2,3&hourly=a', 3],
  [`latitude=1&longitude=1&hourly=${'a,'.repeat(17)}a&forecast_days=7`, 1.8],
  ['latitude=1&longitude=1&hourly=a,b,c,d,e,f,g,h,i,j&forecast_days=16', 16 / 14],
])('a request for %s counts %d', (query, weight) => {
  expect(net.requestWeight(`https://weather.test/v1/forecast?${query}`)).toBeCloseTo(weight, 9);
});

test('one request at a time, in order; who cancels leaves the queue', async () => {
  let answerFirst = (_: Response) => {};
  const firstAnswer = new Promise<Response>((resolve) => {
    answerFirst = resolve;
  });
  answers = [() => firstAnswer];
  const cancel = new AbortController();
  const asked = [ask('first'), ask('cancelled', { signal: cancel.signal }), ask('last')];
  const cancelled = expect(asked[1]).rejects.toThrow('changed my mind');
  await vi.advanceTimersByTimeAsync(10);
  cancel.abort(new Error('changed my mind'));
  await cancelled;
  expect(sent).toEqual(['first']);
  answerFirst(new Response('{}'));
  await Promise.all([asked[0], asked[2]]);
  expect(sent).toEqual(['first', 'last']);
});

test('after a refusal nobody asks for a minute, not even who stood in the queue', async () => {
  answers = [() => Response.json({ reason: 'Hourly API request limit exceeded.' }, { status: 429 })];
  const [refused, queued] = await Promise.all([ask(point), ask(point)]);
  expect(await refused.json()).toEqual({ reason: 'Hourly API request limit exceeded.' });
  expect([queued.status, await queued.json()]).toEqual([429, { error: 'Rate limited' }]);
  expect(net.ratePause('openMeteo')?.limit).toBe('hour');
  vi.advanceTimersByTime(59_999);
  expect((await ask(point)).status).toBe(429);
  expect(sent).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect((await ask(point)).status).toBe(200);
});

test('counts by UTC day what the service counts, and nothing for stored answers or without a network', async () => {
  const told: number[] = [];
  net.onApiCount((count) => told.push(count));
  const many = point.replace('latitude=47', 'latitude=47,48,49');
  answers = [
    () => new Response('{}'),
    () => new Response('{}', { headers: { 'sw-cached-at': '1797760800000' } }),
    () => Promise.reject(new TypeError('Failed to fetch')),
    () => new Response('{}', { status: 502 }),
    () => new Response('{}', { status: 502, headers: { 'x-unanswered': '1' } }),
    () => new Response('{}', { status: 400 }),
  ];
  await ask(many);
  await ask(many);
  await expect(ask(point)).rejects.toThrow('Failed to fetch');
  await ask(point);
  await ask(many);
  await ask(point);
  expect(net.apiCallsToday()).toBe(7);
  vi.setSystemTime(Date.UTC(2026, 11, 21, 0, 1));
  expect(net.apiCallsToday()).toBe(0);
  await ask(point);
  expect(told).toEqual([3, 6, 7, 1]);
});

test('what gives way leaves the sailor a part of each minute, and lets him go first', async () => {
  const many = (count: number) => `/v1/forecast?latitude=${Array(count).fill(1)}`;
  const waits: number[] = [];
  const onWait = (untilMs: number) => waits.push(untilMs);
  await ask(many(500));
  const began = Date.now();
  const later = ask(many(60), { isLowPriority: true, onWait });
  await ask(many(59));
  expect(sent.map((path) => path.length)).toEqual([many(500), many(59)].map((path) => path.length));
  await vi.advanceTimersByTimeAsync(59_000);
  expect(sent).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1000);
  await later;
  expect(sent).toHaveLength(3);
  expect(new Set(waits)).toEqual(new Set([began + 60_000]));
});
