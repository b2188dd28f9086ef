import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { connectSignalK, LOGIN_WANTED, type SignalKClient } from './connectSignalK';
import type { BoatReadings } from './instrumentSnapshot';
import { FakeSocket } from './socketForTests';

const START = Date.parse('2026-06-12T10:00:00Z');
const iso = (secondsAfterStart: number) => new Date(START + 1000 * secondsAfterStart).toISOString();
const hello = (at = 0) => ({ name: 'Boat', version: '2.23.0', roles: ['main'], timestamp: iso(at) });
const speed = (value: number | null, timestamp?: string, $source = 'log') => ({
  updates: [{ timestamp, $source, values: [{ path: 'navigation.speedOverGround', value }] }],
});

let client: SignalKClient;
let statuses: string[];
let readings: BoatReadings;

beforeEach(async () => {
  vi.useFakeTimers({ now: START });
  FakeSocket.install();
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Promise.reject(new Error('refused'))),
  );
  statuses = [];
  client = connectSignalK(
    'boat:3000',
    (now) => {
      readings = now;
    },
    (status, message = '') => statuses.push(`${status} ${message}`.trim()),
  );
  await vi.advanceTimersByTimeAsync(0);
});
afterEach(() => {
  client.disconnect();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const seconds = (count: number) => vi.advanceTimersByTimeAsync(1000 * count);
const last = () => FakeSocket.opened.at(-1) as FakeSocket;

test('a lost server is tried again after 5, 10, 20, 40 and then every 60 s, and after 5 s once it was back', async () => {
  expect(last().url).toBe('ws://boat:3000/signalk/v1/stream?subscribe=all');
  for (const wait of [5, 10, 20, 40, 60, 60]) {
    last().fail();
    const before = FakeSocket.opened.length;
    await seconds(wait - 0.1);
    expect(FakeSocket.opened).toHaveLength(before);
    await seconds(0.1);
    expect(FakeSocket.opened).toHaveLength(before + 1);
  }
  expect(statuses.slice(0, 4)).toEqual(['connecting', 'error WebSocket error', 'disconnected', 'connecting']);
  last().say(hello());
  last().close();
  await seconds(5);
  expect(statuses.slice(-3)).toEqual(['connected', 'disconnected', 'connecting']);
});

test('a server that wants a login is not called connected, though it would greet', async () => {
  client.disconnect();
  const { length } = FakeSocket.opened;
  let status = 401;
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/self') ? new Response('', { status }) : Response.json({ endpoints: { v1: {} } }),
  );
  const told: unknown[] = [];
  client = connectSignalK(
    'boat:3000',
    () => {},
    (...report) => told.push(report),
  );
  await seconds(1);
  expect(told.at(-1)).toEqual(['error', LOGIN_WANTED]);
  status = 200; // the sailor has opened it
  await seconds(5);
  expect(FakeSocket.opened).toHaveLength(length + 1);
});

test('an idle server and a network that has gone are both silent: a new stream tells which it is', async () => {
  last().say(hello());
  last().say(speed(3, iso(0)));
  await seconds(30);
  expect(FakeSocket.opened).toHaveLength(2);
  expect(FakeSocket.opened[0]?.closed).toBe(true);
  last().say(hello(30));
  last().say(speed(3, iso(0)));
  expect(statuses.at(-1)).toBe('connected');
  expect(readings.seenAt['navigation.speedOverGround']).toBe(START); // sent again, not measured again

  await seconds(30);
  expect(statuses).not.toContain('disconnected');
  await seconds(5);
  expect(statuses.at(-1)).toBe('disconnected');
  expect(readings.navigation.speedOverGround).toBe(3);
});

test('what the server remembers is as old as it says; clocks on board may differ', async () => {
  last().say(hello(0));
  last().say(speed(3, iso(-120)));
  expect(readings.seenAt['navigation.speedOverGround']).toBe(START - 120_000);
  await seconds(1);
  last().say(speed(4, iso(-119))); // its clock is late, but this is news
  expect(readings.seenAt['navigation.speedOverGround']).toBe(START + 1000);
  last().say(speed(9, iso(-3600), 'a log that was switched off'));
  expect(readings.navigation.speedOverGround).toBe(4);
  last().say(speed(5));
  expect(readings).toMatchObject({ serverName: 'Boat', navigation: { speedOverGround: 5 } });
});

test('a sensor that has lost its value makes it unknown, unless another one knows it', async () => {
  last().say(hello());
  last().say(speed(3, iso(0), 'log'));
  last().say(speed(null, iso(1), 'GPS'));
  expect(readings.navigation.speedOverGround).toBe(3);
  last().say(speed(null, iso(1), 'log'));
  expect(readings.navigation.speedOverGround).toBeNull();
});

test('a tanker that the server hears never becomes the boat', async () => {
  last().say({ ...hello(), self: 'vessels.urn:mrn:imo:mmsi:227000001' });
  last().say({ context: 'vessels.urn:mrn:imo:mmsi:227000001', ...speed(3) });
  last().say({ context: 'vessels.urn:mrn:imo:mmsi:211000001', ...speed(9) });
  last().say({ context: 'atons.urn:mrn:imo:mmsi:992000001', ...speed(8) });
  expect(readings.navigation.speedOverGround).toBe(3);
});

test('a message that makes no sense is left out, and nothing is told after the end', async () => {
  last().say(hello());
  last().hear('{"updates":');
  last().say({ updates: [{ values: [{ value: 1 }] }] });
  expect(readings.navigation.speedOverGround).toBeNull();
  client.disconnect();
  last().say(speed(3));
  last().close();
  await seconds(120);
  expect(statuses).toEqual(['connecting', 'connected']);
  expect(FakeSocket.opened).toHaveLength(1);
});
