/*
 * Runs the relay between a page's socket and a local server in the role of the outside service, so
 * that each message travels from page to relay to service and back. The steps share one page
 * connection, so the oversized message, which ends it, has to come last.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { startLoopbackServer } from '../loopbackServer';
import { relayTo } from './aisRelay';

test('the relay forwards binary frames as text, closes after an oversized message, and answers 502 if the service is down', async () => {
  const stream = new WebSocketServer({
    port: 0,
    host: '127.0.0.1',
    // Refuses web pages, as the real service does: their requests have an origin, which the relay must not pass on.
    verifyClient: ({ origin }: { origin?: string }) => !origin,
  });
  // The flood is 2,000,000 characters, twice the relay's limit of 1e6 bytes, so it closes the
  // connection. Other replies are sent as a Buffer, which makes their frames binary.
  stream.on('connection', (socket) =>
    socket.on('message', (request) =>
      String(request) === 'flood'
        ? socket.send('x'.repeat(2e6))
        : socket.send(Buffer.from(`echo: ${request}`)),
    ),
  );
  await once(stream, 'listening');
  const host = await startLoopbackServer(0, {}, undefined, {
    '/ais-stream': relayTo(`ws://127.0.0.1:${(stream.address() as AddressInfo).port}`),
    '/nowhere': relayTo('ws://127.0.0.1:1'),
  });
  const origin = `http://127.0.0.1:${host.port}`;
  const open = (path: string) => new WebSocket(`ws://127.0.0.1:${host.port}${path}`, { origin });

  const page = open('/ais-stream');
  await once(page, 'open');
  page.send('hello');
  const [frame, isBinary] = await once(page, 'message');
  expect([String(frame), isBinary]).toEqual(['echo: hello', false]);
  page.send('flood');
  await once(page, 'close');

  const [error] = await once(open('/nowhere'), 'error');
  expect(error.message).toContain('502');
  await host.close();
  stream.close();
});
