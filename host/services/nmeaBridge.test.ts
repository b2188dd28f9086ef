/*
 * Tests the bridge from end to end over real sockets: a request goes by HTTP to the bridge, which
 * writes to a plotter played by a TCP server. Both are new for each test and take free ports, so
 * their ports are looked up at each request. A test changes single fields of a valid request, then
 * checks the bridge's answer or the text that has reached the plotter.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { wrapNmeaSentence } from '../../common/nmea';
import { NmeaBridge } from './nmeaBridge';

const PAGE = 'http://brivanta.localhost:8046';
const SENTENCES = [
  'GPWPL,4330.0000,N,00515.0000,W,Brest',
  'GPWPL,4900.0000,N,00600.0000,W,Scilly',
  'GPRTE,1,1,c,Out,Brest,Scilly',
].map(wrapNmeaSentence);

let bridge: NmeaBridge;
let plotter: Server;
/** All that the plotter has received. */
let received: string;
let onSentence: (socket: Socket) => void;

beforeEach(async () => {
  bridge = new NmeaBridge(0, PAGE);
  await bridge.start();
  received = '';
  onSentence = () => {};
  plotter = createServer((socket) => {
    socket.write('$GPRMC,,V,,,,,,,,,,N*53\r\n'); // plotters send data too
    socket.on('error', () => {});
    socket.on('data', (data) => {
      // TCP may split or join the sentences, so the text is collected and compared as a whole.
      received += data;
      onSentence(socket);
    });
  }).listen(0, '127.0.0.1');
  await once(plotter, 'listening');
});
afterEach(async () => {
  plotter.close();
  await bridge.stop();
});

const portOf = (server: Server) => (server.address() as AddressInfo).port;
/**
 * The changes are spread last and so replace the defaults. The Origin header is set by hand,
 * because the bridge compares it with the page's origin.
 */
const post = (changes: object, origin = PAGE) =>
  fetch(`http://127.0.0.1:${bridge.getStatus().port}/send`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Origin: origin },
    body: JSON.stringify({
      host: '127.0.0.1',
      port: portOf(plotter),
      sentences: SENTENCES,
      delay: 5,
      ...changes,
    }),
  });

test('a plotter gets each sentence once, in order', async () => {
  expect(await (await post({})).json()).toEqual({ ok: true, sent: 3 });
  expect(received).toBe(SENTENCES.map((sentence) => `${sentence}\r\n`).join(''));
});

// With no delay, all sentences may be written before the hang-up is noticed, and the pause after
// the last one reveals it. With 20 ms, it can show between two sentences.
test.each([{ delay: 0 }, { delay: 20 }])(
  'a plotter that hangs up early is reported as a failure, with $delay ms between the sentences',
  async (pace) => {
    onSentence = (socket) => socket.destroy();
    expect(await (await post(pace)).json()).toMatchObject({
      ok: false,
      error: expect.stringContaining('has hung up after'),
    });
  },
);

test.each([
  { why: 'no plotter listens on the port', changes: { port: 1 }, error: '127.0.0.1:1 takes no connection' },
  { why: 'the port number is invalid', changes: { port: 70_000 }, error: 'No such port: 70000' },
  {
    why: 'a checksum is wrong',
    changes: { sentences: ['$GPRTE,1,1,c,Out,Brest*00'] },
    error: /^Not a whole sentence/,
  },
  {
    why: 'a sentence contains another',
    changes: { sentences: [wrapNmeaSentence('GPRTE\r\n$PXXX')] },
    error: /^Not a whole/,
  },
])('nothing is sent when $why', async ({ changes, error }) => {
  expect(await (await post(changes)).json()).toMatchObject({
    ok: false,
    error: typeof error === 'string' ? error : expect.stringMatching(error),
  });
  expect(received).toBe('');
});

test('only the program’s own page can send', async () => {
  // The first origin differs from the page's only in its port, which is enough for a refusal.
  for (const origin of ['http://brivanta.localhost:9000', 'http://elsewhere.example'])
    expect((await post({}, origin)).status).toBe(403);
  expect(received).toBe('');
});

test('another program that already listens on the port is used as the bridge', async () => {
  // The plotter holds the port, so listening fails with EADDRINUSE. The bridge then reports that
  // port as its own and has no server to close.
  const second = new NmeaBridge(portOf(plotter), PAGE);
  await second.start(); // it takes that program for the sailor's own bridge
  expect(second.getStatus()).toMatchObject({ state: 'running', port: portOf(plotter) });
});
