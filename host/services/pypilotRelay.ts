import type { IncomingMessage } from 'node:http';
import { connect, type Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import type { WebSocket } from 'ws';
import { PYPILOT_DEFAULT_PORT, PYPILOT_RELAY_PATH } from '../../common/pypilotRelay';
import type { LocalService } from '../localService';
import { acceptWhenOpen } from '../webSocketRelay';

/** Connects the page with a pypilot autopilot, which web pages can't reach by themselves. */
export const service = (): LocalService => ({ upgrades: { [PYPILOT_RELAY_PATH]: relayPypilot } });

const CONNECT_TIMEOUT_MS = 5000;
const CLOSING_GRACE_MS = 1000;
/** Limit for the length of a line, far above what an autopilot sends. */
const MAX_LINE_LENGTH = 1_000_000;

/**
 * Connects the page's web socket with a pypilot, whose protocol is lines of text over plain TCP: the page's
 * `{"ap.enabled":true}` is the line `ap.enabled=true`. The web socket opens only once the autopilot has been reached.
 */
export function relayPypilot(request: IncomingMessage, page: Duplex, head: Buffer): void {
  const address = addressOf(request);
  if (!address) {
    page.end('HTTP/1.1 400 Bad Request\r\nConnection: close\r\n\r\n');
    return;
  }
  const pilot = connect(address);
  pilot.setTimeout(CONNECT_TIMEOUT_MS, () => pilot.destroy());
  const opening = { connection: pilot, openEvent: 'connect', abort: () => pilot.destroy() } as const;
  acceptWhenOpen([request, page, head], opening, (socket) => {
    pilot.setTimeout(0);
    relayValues(socket, pilot);
  });
}

/** The autopilot's address from the query; null when it is missing or invalid. */
function addressOf({ url = '/' }: IncomingMessage): { host: string; port: number } | null {
  const text = `tcp://${new URL(url, 'http://page').searchParams.get('address') ?? ''}`;
  if (!URL.canParse(text)) return null;
  const { hostname, port } = new URL(text);
  const host = hostname.replace(/^\[(.*)\]$/, '$1');
  return host ? { host, port: Number(port) || PYPILOT_DEFAULT_PORT } : null;
}

function relayValues(page: WebSocket, pilot: Socket): void {
  let incompleteLine = '';
  pilot.setNoDelay(true);
  pilot.setEncoding('utf8');
  pilot.on('data', (text: string) => {
    const lines = (incompleteLine + text).split('\n');
    incompleteLine = lines.pop() ?? '';
    if (incompleteLine.length > MAX_LINE_LENGTH) pilot.destroy();
    const frame = frameOf(lines);
    if (frame) page.send(frame);
  });
  pilot.on('close', () => page.close());
  page.on('message', (frame) => {
    const lines = linesOf(String(frame));
    if (lines) pilot.write(lines);
  });
  page.on('error', () => page.terminate());
  page.on('close', () => {
    pilot.end();
    // A dead connection may still have buffered commands. A reset drops them, so that none reaches the autopilot late.
    setTimeout(() => pilot.resetAndDestroy(), CLOSING_GRACE_MS).unref();
  });
}

/**
 * Joins the values of several lines into one JSON frame; null when there are none. The last value of a name counts, and keeps its
 * place: after a change of mode a heading means something else than before it.
 */
function frameOf(lines: readonly string[]): string | null {
  const values = new Map<string, unknown>();
  for (const line of lines) {
    const [, name, value] = /^([^=]+)=(.*)$/.exec(line.trim()) ?? [];
    const parsed = name && value !== undefined ? parse(value) : undefined;
    if (!name || parsed === undefined) continue;
    values.delete(name);
    values.set(name, parsed);
  }
  return values.size ? JSON.stringify(Object.fromEntries(values)) : null;
}

/** The values of a JSON frame as lines of the autopilot's protocol. Invalid names are left out. */
export function linesOf(frame: string): string {
  const values = parse(frame);
  if (typeof values !== 'object' || values === null) return '';
  return Object.entries(values)
    .filter(([name]) => /^[\w.]+$/.test(name))
    .map(([name, value]) => `${name}=${JSON.stringify(value)}\n`)
    .join('');
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
