/*
 * Tests the relay between a web socket and a TCP autopilot, with a real host server and a fake
 * pilot on free ports. The host has no HTTP routes here, only the socket path. The tests connect
 * as the page would, and look at what arrives at either end.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { type LoopbackServer, startLoopbackServer } from '../loopbackServer';
import { relayPypilot } from './pypilotRelay';

/** The host, which relays the page's web socket to pypilot, an open-source autopilot that speaks plain TCP. */
let host: LoopbackServer;
let pilots: Socket[] = [];
const pilot = createServer((socket) => pilots.push(socket));

beforeEach(async () => {
  host = await startLoopbackServer(0, {}, undefined, { '/pypilot': relayPypilot });
  pilot.listen(0, '127.0.0.1');
  await once(pilot, 'listening');
});
afterEach(async () => {
  await host.close();
  for (const socket of pilots) socket.destroy();
  pilots = [];
  pilot.close();
});

const open = (port = (pilot.address() as AddressInfo).port, origin = `http://127.0.0.1:${host.port}`) =>
  new WebSocket(`ws://127.0.0.1:${host.port}/pypilot?address=127.0.0.1:${port}`, { origin });

test('the relay turns JSON frames into lines, and lines that arrive together into one frame', async () => {
  const page = open();
  await once(page, 'open');
  // The third name contains a line break, which would split it into two lines for the pilot, so
  // nothing is sent for it.
  page.send('{"watch":{"ap.heading":true},"ap.mode":"true wind","bad name\\n":1}');
  const [received] = await once(pilots[0] as Socket, 'data');
  expect(String(received)).toBe('watch={"ap.heading":true}\nap.mode="true wind"\n');

  // The error line is left out of the frame. The last line has no line end yet, so it waits until
  // its rest arrives below.
  const [frame] = await Promise.all([
    once(page, 'message'),
    pilots[0]?.write('ap.heading=221.5\nap.enabled=true\nerror=no such value\nservo.flags="SYNC'),
  ]);
  expect(JSON.parse(String(frame[0]))).toEqual({ 'ap.heading': 221.5, 'ap.enabled': true });
  pilots[0]?.write(' ENGAGED"\n');
  expect(JSON.parse(String((await once(page, 'message'))[0]))).toEqual({ 'servo.flags': 'SYNC ENGAGED' });
  // A name that comes twice keeps only its last value, here -45 instead of 230, and its later
  // place. The raw text is compared because toEqual would ignore the order.
  pilots[0]?.write('ap.heading_command=230\nap.mode="wind"\nap.heading_command=-45\n');
  expect(String((await once(page, 'message'))[0])).toBe('{"ap.mode":"wind","ap.heading_command":-45}');

  page.close();
  await once(pilots[0] as Socket, 'end');
});

test.each([
  ['another page', () => open(undefined, 'http://elsewhere.example')],
  ['a page whose autopilot is off', () => open(1)],
])('%s is refused a connection', async (_, connect) => {
  const [error] = await once(connect(), 'error');
  expect(error.message).toMatch(/40|50/); // the HTTP status
  // Neither attempt may reach this pilot: the first has a foreign origin, the second names port 1.
  expect(pilots).toEqual([]);
});
