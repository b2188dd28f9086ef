import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../store/storageForTests';

const point = '/v1/forecast?latitude=47&longitude=-3&hourly=a,b';
let net: typeof import('./rateLimitedFetch') & typeof import('./apiCount');
/** Sends a request to the weather service. */
const send = (path: string, options?: import('./rateLimitedFetch').FetchOptions) =>
  net.rateLimitedFetch('openMeteo', path, options);
let sent: string[];
let responses: ((address: string) => Response | Promise<Response>)[];

beforeEach(async () => {
  vi.resetModules();
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 20, 12) });
  stubStorage();
  sent = [];
  responses = [];
  vi.stubGlobal('fetch', async (address: string) => {
    sent.push(address.replace('https://api.open-meteo.com', ''));
    return (responses.shift() ?? (() => new Response('{}')))(address);
  });
  net = { ...(await import('./rateLimitedFetch')), ...(await import('./apiCount')) };
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// A call covers one point, ten variables of one model, and two weeks.
test.each([
  ['latitude=47&longitude=-3&hourly=a,b', 1],
  ['latitude=47&longitude=-3&hourly=a,b,c,d&models=x,y,z&forecast_days=7', 1.2],
  ['latitude=1,2,3&longitude=1,2,3&hourly=a', 3],
  [`latitude=1&longitude=1&hourly=${'a,'.repeat(17)}a&forecast_days=7`, 1.8],
  ['latitude=1&longitude=1&hourly=a,b,c,d,e,f,g,h,i,j&forecast_days=16', 16 / 14],
])('a request for %s counts as %d calls', (query, weight) => {
  expect(net.requestWeight(`https://weather.test/v1/forecast?${query}`)).toBeCloseTo(weight, 9);
});

test('requests are sent one at a time and in order, without cancelled ones', async () => {
  let respondToFirst = (_: Response) => {};
  const firstResponse = new Promise<Response>((resolve) => {
    respondToFirst = resolve;
  });
  responses = [() => firstResponse];
  const cancel = new AbortController();
  const pending = [send('first'), send('cancelled', { signal: cancel.signal }), send('last')];
  const cancelled = expect(pending[1]).rejects.toThrow('changed my mind');
  await vi.advanceTimersByTimeAsync(10);
  cancel.abort(new Error('changed my mind'));
  await cancelled;
  expect(sent).toEqual(['first']);
  respondToFirst(new Response('{}'));
  await Promise.all([pending[0], pending[2]]);
  expect(sent).toEqual(['first', 'last']);
});

test('after a refusal no request is sent for a minute, not even those in the queue', async () => {
  responses = [() => Response.json({ reason: 'Hourly API request limit exceeded.' }, { status: 429 })];
  const [refused, queued] = await Promise.all([send(point), send(point)]);
  expect(await refused.json()).toEqual({ reason: 'Hourly API request limit exceeded.' });
  expect([queued.status, await queued.json()]).toEqual([429, { error: 'Rate limited' }]);
  expect(net.ratePause('openMeteo')?.limit).toBe('hour');
  vi.advanceTimersByTime(59_999);
  expect((await send(point)).status).toBe(429);
  expect(sent).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect((await send(point)).status).toBe(200);
});

test('calls are counted by UTC day, as the service counts them, without cached responses and unsent requests', async () => {
  const counts: number[] = [];
  net.onApiCount((count) => counts.push(count));
  const many = point.replace('latitude=47', 'latitude=47,48,49');
  responses = [
    () => new Response('{}'), // 3 calls, one for each point
    () => new Response('{}', { headers: { 'sw-cached-at': '1797760800000' } }), // cached: none
    () => Promise.reject(new TypeError('Failed to fetch')), // no connection: none
    () => new Response('{}', { status: 502 }), // the host could not send it: none
    () => new Response('{}', { status: 502, headers: { 'x-unanswered': '1' } }), // sent without a response: 3
    () => new Response('{}', { status: 400 }), // refused as invalid: 1
  ];
  await send(many);
  await send(many);
  await expect(send(point)).rejects.toThrow('Failed to fetch');
  await send(point);
  await send(many);
  await send(point);
  expect(net.apiCallsToday()).toBe(7);
  vi.setSystemTime(Date.UTC(2026, 11, 21, 0, 1));
  expect(net.apiCallsToday()).toBe(0);
  await send(point);
  expect(counts).toEqual([3, 6, 7, 1]);
});

test('low-priority requests leave a part of the minute’s limit unused, and let others go first', async () => {
  const many = (count: number) => `/v1/forecast?latitude=${Array(count).fill(1)}`;
  const waits: number[] = [];
  const onWait = (untilMs: number) => waits.push(untilMs);
  await send(many(500)); // of 600 calls a minute, of which low-priority requests may use 540
  const began = Date.now();
  const later = send(many(60), { isLowPriority: true, onWait });
  await send(many(59));
  expect(sent.map((path) => path.length)).toEqual([many(500), many(59)].map((path) => path.length));
  await vi.advanceTimersByTimeAsync(59_000);
  expect(sent).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1000);
  await later;
  expect(sent).toHaveLength(3);
  expect(new Set(waits)).toEqual(new Set([began + 60_000]));
});
