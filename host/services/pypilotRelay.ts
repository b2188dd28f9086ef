import type { IncomingMessage } from 'node:http';
import { connect, type Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { PYPILOT_DEFAULT_PORT, PYPILOT_RELAY_PATH } from '../../common/pypilotRelay';
import type { LocalService } from '../localService';

export const service = (): LocalService => ({ upgrades: { [PYPILOT_RELAY_PATH]: relayPypilot } });

const CONNECT_MS = 5000;
const FAREWELL_MS = 1000;
/** Far more than an autopilot ever sends: whoever sends a longer line is no autopilot. */
const LONGEST_LINE = 1_000_000;

const webSockets = new WebSocketServer({ noServer: true });

/**
 * Connects the page's web socket with a pypilot, which speaks lines of text over plain TCP: the page's
 * `{"ap.enabled":true}` is the line `ap.enabled=true`. The web socket opens only once the autopilot has been reached.
 */
export function relayPypilot(request: IncomingMessage, page: Duplex, head: Buffer): void {
  const refuse = (status: string) => page.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`);
  page.on('error', () => page.destroy());
  const address = addressOf(request);
  if (!address) return void refuse('400 Bad Request');

  const pilot = connect(address);
  pilot.setTimeout(CONNECT_MS, () => pilot.destroy());
  const unreachable = () => refuse('502 Bad Gateway');
  const pageLeft = () => pilot.destroy();
  pilot.once('close', unreachable);
  page.once('close', pageLeft);
  pilot.on('error', () => {}); // "close" follows
  pilot.once('connect', () => {
    pilot.setTimeout(0);
    pilot.off('close', unreachable);
    page.off('close', pageLeft);
    webSockets.handleUpgrade(request, page, head, (socket) => carry(socket, pilot));
  });
}

function addressOf({ url = '/' }: IncomingMessage): { host: string; port: number } | null {
  const text = `tcp://${new URL(url, 'http://page').searchParams.get('address') ?? ''}`;
  if (!URL.canParse(text)) return null;
  const { hostname, port } = new URL(text);
  const host = hostname.replace(/^\[(.*)\]$/, '$1');
  return host ? { host, port: Number(port) || PYPILOT_DEFAULT_PORT } : null;
}

function carry(page: WebSocket, pilot: Socket): void {
  let rest = '';
  pilot.setNoDelay(true);
  pilot.setEncoding('utf8');
  pilot.on('data', (text: string) => {
    const lines = (rest + text).split('\n');
    rest = lines.pop() ?? '';
    if (rest.length > LONGEST_LINE) pilot.destroy();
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
    // On a dead connection commands may still be waiting. A reset drops them, so that none reaches the autopilot late.
    setTimeout(() => pilot.resetAndDestroy(), FAREWELL_MS).unref();
  });
}

/** One frame for all lines that came together; null when none of them holds a value. */
function frameOf(lines: readonly string[]): string | null {
  const values = lines.flatMap((line) => {
    const [, name, value] = /^([^=]+)=(.*)$/.exec(line.trim()) ?? [];
    const parsed = name && value !== undefined ? parse(value) : undefined;
    return parsed === undefined ? [] : [[name, parsed]];
  });
  return values.length ? JSON.stringify(Object.fromEntries(values)) : null;
}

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
