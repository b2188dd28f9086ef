import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Duplex, Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { messageOf } from '../common/messageOf';

export interface LoopbackRequest {
  method: string;
  /** Percent-encoded, as sent. */
  path: string;
  /** Path with query string, percent-encoded. */
  target: string;
  query: Record<string, string | undefined>;
  headers: IncomingHttpHeaders;
  body(): Promise<Buffer>;
}

export interface HttpResponse {
  status: number;
  headers?: Record<string, string>;
  body?: string | Uint8Array | Readable;
}

/** Handlers by path. One that ends in a slash also gets all paths below it; the longest match wins. */
export type Routes = Record<string, (request: LoopbackRequest) => HttpResponse | Promise<HttpResponse>>;

/** Web socket handlers by path: each takes over the connection. */
export type Upgrades = Record<string, (request: IncomingMessage, connection: Duplex, head: Buffer) => void>;

/** CORS: which other origins may read the responses, and what they may send. */
export interface Sharing {
  /** One origin, or * for all. */
  origin: string;
  methods: string;
  requestHeaders: string;
  exposedHeaders?: string;
}

export interface LoopbackServer {
  port: number;
  close(): Promise<void>;
}

/** Decodes a path's percent-encoding; null when that is invalid. */
export function decodePath(path: string): string | null {
  try {
    return decodeURIComponent(path);
  } catch {
    return null;
  }
}

export function json(value: unknown, status = 200): HttpResponse {
  return { status, headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(value) };
}

export function plainText(status: number, body: string): HttpResponse {
  return { status, headers: { 'Content-Type': 'text/plain; charset=utf-8' }, body };
}

/** Starts an HTTP server that only this computer can reach. Port 0 means any free port. Rejects when the port is in use. */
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

/** Answers a request by its route, or with status 500 when that throws, so that no request can crash the host. */
export async function answerRequest(
  routes: Routes,
  request: IncomingMessage,
  response: ServerResponse,
  sharing?: Sharing,
): Promise<void> {
  const result = await routeRequest(routes, request, sharing).catch((error: unknown) => {
    console.error(`[main] ${request.method} ${request.url}:`, error);
    return json({ error: messageOf(error) }, 500);
  });
  try {
    response.writeHead(result.status, {
      ...(result.status >= 400 && { 'Cache-Control': 'no-store' }), // the next request may succeed
      ...result.headers,
      ...sharingHeaders(request, sharing),
    });
    if (request.method === 'HEAD' || result.body === undefined) response.end();
    else if (result.body instanceof Readable) await pipeline(result.body, response);
    else response.end(result.body);
  } catch {
    response.destroy(); // the client has gone, or reading the file failed: the response must not look complete
  }
}

/** Passes a web socket to the handler of its path. Returns false when there is none, or when a foreign page opened it. */
export function answerUpgrade(
  upgrades: Upgrades,
  request: IncomingMessage,
  connection: Duplex,
  head: Buffer,
): boolean {
  connection.on('error', () => connection.destroy()); // without a listener a broken connection would end the process
  // Browsers let any web page open a web socket to this computer. Our own page has the origin of this server.
  const { host, origin } = request.headers;
  const isOurs = isLocalHost(host) && origin === `http://${host}`;
  const handler = isOurs && upgrades[request.url?.split('?')[0] ?? ''];
  if (!handler) return false;
  handler(request, connection, head);
  return true;
}

async function routeRequest(
  routes: Routes,
  request: IncomingMessage,
  sharing?: Sharing,
): Promise<HttpResponse> {
  // DNS rebinding: a foreign site can point its own host name to this computer, but the request still names that host.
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

function splitOnce(text: string, separator: string): string[] {
  const index = text.indexOf(separator);
  return index < 0 ? [text] : [text.slice(0, index), text.slice(index + 1)];
}

/** The handler for a path: that of the path itself, else of the deepest folder above it. */
export const routeFor = (routes: Routes, path: string) =>
  routes[path] ?? routes[deepestFolder(routes, path) ?? ''];

function deepestFolder(routes: Routes, path: string): string | undefined {
  const folders = Object.keys(routes).filter((route) => route.endsWith('/') && path.startsWith(route));
  return folders.sort((a, b) => b.length - a.length)[0];
}

function sharingHeaders(request: IncomingMessage, sharing?: Sharing): Record<string, string> {
  if (!sharing || (sharing.origin !== '*' && sharing.origin !== request.headers.origin)) return {};
  return {
    'Access-Control-Allow-Origin': sharing.origin,
    'Access-Control-Allow-Methods': sharing.methods,
    'Access-Control-Allow-Headers': sharing.requestHeaders,
    ...(sharing.exposedHeaders && { 'Access-Control-Expose-Headers': sharing.exposedHeaders }),
    ...(sharing.origin !== '*' && { Vary: 'Origin' }),
  };
}
