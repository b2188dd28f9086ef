import { WebSocket } from 'ws';
import { AIS_RELAY_PATH } from '../../common/aisRelay';
import type { Host, LocalService } from '../localService';
import type { Upgrades } from '../loopbackServer';
import { acceptWhenOpen } from '../webSocketRelay';

/** Relays the AIS stream to the page, because the service refuses connections from web pages. */
export const service = ({ outsideServices }: Pick<Host, 'outsideServices'>): LocalService => ({
  upgrades: { [AIS_RELAY_PATH]: relayTo(outsideServices.aisStream.url) },
});

const CONNECT_TIMEOUT_MS = 15_000;
/** Maximum size of a message. A real one describes one ship, in about a thousand bytes. */
const MAX_MESSAGE_BYTES = 1e6;
/** Interval of the pings that detect a dead connection. Silence alone doesn't mean one: there may be no ships. */
const PING_MS = 30_000;

/** Returns the handler that connects the page's web socket with the one at the address. */
export const relayTo =
  (url: string): Upgrades[string] =>
  (...upgrade) => {
    const outside = new WebSocket(url, {
      handshakeTimeout: CONNECT_TIMEOUT_MS,
      maxPayload: MAX_MESSAGE_BYTES,
    });
    const opening = { connection: outside, openEvent: 'open', abort: () => outside.terminate() } as const;
    acceptWhenOpen(upgrade, opening, (page) => relayMessages(page, outside));
  };

function relayMessages(page: WebSocket, outside: WebSocket): void {
  let isAlive = true;
  const pings = setInterval(() => {
    if (!isAlive) return outside.terminate();
    isAlive = false;
    outside.ping();
  }, PING_MS);
  outside.on('pong', () => {
    isAlive = true;
  });
  outside.on('message', (frame) => page.send(String(frame)));
  outside.on('close', () => {
    clearInterval(pings);
    page.close();
  });
  page.on('message', (frame) => {
    if (outside.readyState === WebSocket.OPEN) outside.send(String(frame));
  });
  page.on('error', () => page.terminate());
  page.on('close', () => outside.close());
}
