import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Duplex, Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { messageOf } from '../common/messageOf';

export interface LoopbackRequest {
  method: string;
  /** Not decoded. */
  path: string;
  /** The path and the query, not decoded. */
  target: string;
  query: Record<string, string | undefined>;
  headers: IncomingHttpHeaders;
  body(): Promise<Buffer>;
}

export interface Answer {
  status: number;
  headers?: Record<string, string>;
  body?: string | Uint8Array | Readable;
}

/** By path. A path that ends in a slash takes everything below it; the longest one that fits wins. */
export type Routes = Record<string, (request: LoopbackRequest) => Answer | Promise<Answer>>;

/** By path: who takes over the connection when a page opens a web socket. */
export type Upgrades = Record<string, (request: IncomingMessage, connection: Duplex, head: Buffer) => void>;

/** Which pages from other addresses may read the answers, and what they may send. */
export interface Sharing {
  /** One origin, or * for all. */
  origin: string;
  methods: string;
  requestHeaders: string;
  answerHeaders?: string;
}

export interface LoopbackServer {
  port: number;
  close(): Promise<void>;
}

export function json(value: unknown, status = 200): Answer {
  return { status, headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(value) };
}

export function plainText(status: number, body: string): Answer {
  return { status, headers: { 'Content-Type': 'text/plain; charset=utf-8' }, body };
}

/** Listens to this computer only. Port 0 means any free port. Rejects when the port is taken. */
export async function startLoopbackServer(
  port: number,
  routes: Routes,
  sharing?: Sharing,
  upgrades: Upgrades = {},
): Promise<LoopbackServer> {
  const server = createServer((request, response) => void answerRequest(routes, request, response, sharing));
  const upgraded = new Set<Duplex>();
  server.on('upgrade', (request, connection, head) => {
    upgraded.add(connection);
    connection.once('close', () => upgraded.delete(connection));
    if (answerUpgrade(upgrades, request, connection, head)) return;
    connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
  });
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    async close() {
      const closed = once(server, 'close');
      server.close();
      server.closeAllConnections();
      for (const connection of upgraded) connection.destroy();
      await closed;
    },
  };
}

/** Answers with status 500 when a route throws, so that no request can crash the host. */
export async function answerRequest(
  routes: Routes,
  request: IncomingMessage,
  response: ServerResponse,
  sharing?: Sharing,
): Promise<void> {
  const answer = await decide(routes, request, sharing).catch((error: unknown) => {
    console.error(`[main] ${request.method} ${request.url}:`, error);
    return json({ error: messageOf(error) }, 500);
  });
  try {
    response.writeHead(answer.status, {
      ...(answer.status >= 400 && { 'Cache-Control': 'no-store' }), // the next answer may be a better one
      ...answer.headers,
      ...sharingHeaders(request, sharing),
    });
    if (request.method === 'HEAD' || answer.body === undefined) response.end();
    else if (answer.body instanceof Readable) await pipeline(answer.body, response);
    else response.end(answer.body);
  } catch {
    response.destroy(); // the caller has gone, or the file broke off: the answer must not look complete
  }
}

/** False when nobody takes the connection. */
export function answerUpgrade(
  upgrades: Upgrades,
  request: IncomingMessage,
  connection: Duplex,
  head: Buffer,
): boolean {
  // Browsers let any web page open a web socket to this computer. Only our own page gets one: it comes from this server.
  const { host, origin } = request.headers;
  const isOurs = isLocalHost(host) && origin === `http://${host}`;
  const take = isOurs && upgrades[request.url?.split('?')[0] ?? ''];
  if (!take) return false;
  take(request, connection, head);
  return true;
}

async function decide(routes: Routes, request: IncomingMessage, sharing?: Sharing): Promise<Answer> {
  // A foreign site can make its own host name lead to this computer, but that name then stands in the request.
  if (!isLocalHost(request.headers.host)) return plainText(403, 'This server answers this computer only');
  if (sharing && request.method === 'OPTIONS') return { status: 204 };
  const target = request.url ?? '/';
  const [path = '/', search = ''] = splitOnce(target, '?');
  const handler = routeFor(routes, path);
  if (!handler) return plainText(404, 'Not found');
  return handler({
    method: request.method ?? 'GET',
    path,
    target,
    query: Object.fromEntries(new URLSearchParams(search)),
    headers: request.headers,
    body: () => buffer(request),
  });
}

function isLocalHost(host = ''): boolean {
  return /^(127\.0\.0\.1|localhost|brivanta\.localhost)(:\d+)?$/i.test(host);
}

function splitOnce(text: string, mark: string): string[] {
  const at = text.indexOf(mark);
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)];
}

export const routeFor = (routes: Routes, path: string) =>
  routes[path] ?? routes[longestFolder(routes, path) ?? ''];

function longestFolder(routes: Routes, path: string): string | undefined {
  const folders = Object.keys(routes).filter((route) => route.endsWith('/') && path.startsWith(route));
  return folders.sort((a, b) => b.length - a.length)[0];
}

function sharingHeaders(request: IncomingMessage, sharing?: Sharing): Record<string, string> {
  if (!sharing || (sharing.origin !== '*' && sharing.origin !== request.headers.origin)) return {};
  return {
    'Access-Control-Allow-Origin': sharing.origin,
    'Access-Control-Allow-Methods': sharing.methods,
    'Access-Control-Allow-Headers': sharing.requestHeaders,
    ...(sharing.answerHeaders && { 'Access-Control-Expose-Headers': sharing.answerHeaders }),
    ...(sharing.origin !== '*' && { Vary: 'Origin' }),
  };
}
