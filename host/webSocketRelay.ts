import type { EventEmitter } from 'node:events';
import { type WebSocket, WebSocketServer } from 'ws';
import type { Upgrades } from './loopbackServer';

/** A connection to another server that is still being opened. */
interface OpeningConnection {
  connection: EventEmitter;
  /** The event that it emits when it is open. */
  openEvent: 'open' | 'connect';
  abort(): void;
}

const webSockets = new WebSocketServer({ noServer: true });

/**
 * Accepts the page's web socket once the connection to the other server is open, and hands it to `onOpen`. Answers status
 * 502 when that server can't be reached.
 */
export function acceptWhenOpen(
  [request, page, head]: Parameters<Upgrades[string]>,
  { connection, openEvent, abort }: OpeningConnection,
  onOpen: (socket: WebSocket) => void,
): void {
  const refuse = () => page.end('HTTP/1.1 502 Bad Gateway\r\nConnection: close\r\n\r\n');
  page.once('close', abort);
  connection.on('error', () => {}); // "close" follows
  connection.once('close', refuse);
  connection.once(openEvent, () => {
    connection.off('close', refuse);
    page.off('close', abort);
    webSockets.handleUpgrade(request, page, head, onOpen);
  });
}
