import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocket, WebSocketServer } from 'ws';
import { AIS_RELAY_PATH } from '../../common/aisRelay';
import type { Host, LocalService } from '../localService';

export const service = ({ outsideServices }: Pick<Host, 'outsideServices'>): LocalService => ({
  upgrades: { [AIS_RELAY_PATH]: relayTo(outsideServices.aisStream.url) },
});

const CONNECT_MS = 15_000;
/** A message tells of one ship, in about a thousand bytes. */
const LONGEST_MESSAGE = 1e6;
/** Where no ship is heard the stream is silent, and so is a network that has gone: a ping tells which it is. */
const PING_MS = 30_000;

const webSockets = new WebSocketServer({ noServer: true });

/** Connects the page with a web socket that takes no page's connection. It opens once the service has been reached. */
export const relayTo = (url: string) => (request: IncomingMessage, page: Duplex, head: Buffer) => {
  const outside = new WebSocket(url, { handshakeTimeout: CONNECT_MS, maxPayload: LONGEST_MESSAGE });
  const refuse = () => page.end('HTTP/1.1 502 Bad Gateway\r\nConnection: close\r\n\r\n');
  const pageLeft = () => outside.terminate();
  page.on('error', () => page.destroy());
  page.once('close', pageLeft);
  outside.on('error', () => {}); // "close" follows
  outside.once('close', refuse);
  outside.once('open', () => {
    outside.off('close', refuse);
    page.off('close', pageLeft);
    webSockets.handleUpgrade(request, page, head, (socket) => carry(socket, outside));
  });
};

function carry(page: WebSocket, outside: WebSocket): void {
  let isAlive = true;
  const watch = setInterval(() => {
    if (!isAlive) return outside.terminate();
    isAlive = false;
    outside.ping();
  }, PING_MS);
  outside.on('pong', () => {
    isAlive = true;
  });
  outside.on('message', (frame) => page.send(String(frame)));
  outside.on('close', () => {
    clearInterval(watch);
    page.close();
  });
  page.on('message', (frame) => outside.readyState === WebSocket.OPEN && outside.send(String(frame)));
  page.on('error', () => page.terminate());
  page.on('close', () => outside.close());
}
