import { readdirSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { setTimeout as pause } from 'node:timers/promises';
import * as v from 'valibot';
import type { Service, ServiceId } from '../../common/services';
import shipped from '../../config/services.json' with { type: 'json' };
import { type ShipSubscription, streamShips } from './aisStream';
import { ModelTurn, type Reply, type StandIns } from './standin';

/** What the files in `services` export, each under the name of the service that it plays. */
const STAND_INS: StandIns = {};
const folder = join(import.meta.dirname, 'services');
for (const file of readdirSync(folder)) Object.assign(STAND_INS, await import(join(folder, file)));

/** What goes wrong with a service, until it is switched back or has happened `times` times. */
const Fault = v.strictObject({
  /** Answers an error with this status; 200 gives an error in the body of a success. */
  status: v.optional(v.number()),
  /** Closes the connection without an answer. */
  cut: v.optional(v.boolean()),
  delayMs: v.optional(v.number()),
  /** Answers with the login page of a harbour's network, as a success. */
  loginPage: v.optional(v.boolean()),
  /** Answers 429 in the words of that limit. */
  limit: v.optional(v.picklist(['Minutely', 'Hourly', 'Daily'])),
  /** Leaves out this share of the values, 0 to 1. */
  gaps: v.optional(v.number()),
  /** What the language model says, one for each request; then its usual text. */
  says: v.optional(v.array(ModelTurn)),
  times: v.optional(v.number()),
});
export type Fault = v.InferOutput<typeof Fault>;
/** By service, or "all". */
const Faults = v.record(v.string(), v.nullable(Fault));
export type Faults = Partial<Record<ServiceId | 'all', Fault | null>>;

export interface StandInServer {
  address: string;
  /** To lay over config/services.json. */
  services: Record<string, Partial<Service>>;
  /** Switches faults on, or off with null; the other services keep theirs. */
  setFaults(faults: Faults): void;
  /** Every request since the start, as service and path. */
  requests: { service: string; path: string; body?: string }[];
  /** What the stream of ships was asked for. */
  aisSubscriptions: readonly ShipSubscription[];
  close(): Promise<void>;
}

const LIMIT_ENDS = { Minutely: 'in one minute', Hourly: 'in the next hour', Daily: 'tomorrow' };

function failure({ status, limit, loginPage }: Fault): Reply | null {
  if (loginPage) return { type: 'text/html', body: '<html>Welcome to the marina</html>' };
  const error = (reason: string) => ({ body: { error: true, reason } });
  if (limit) {
    return {
      status: 429,
      ...error(`${limit} API request limit exceeded. Please try again ${LIMIT_ENDS[limit]}.`),
    };
  }
  return status === undefined ? null : { status, ...error('The stand-in was told to fail.') };
}

/** A page names itself by its Referer, a program by a User-Agent of its own. */
function isNamed({ headers }: IncomingMessage): boolean {
  return Boolean(headers.referer) || !/^(|node|undici|curl.*|Mozilla.*)$/.test(headers['user-agent'] ?? '');
}

async function readBody(request: IncomingMessage): Promise<string> {
  const pieces: Buffer[] = [];
  for await (const piece of request) pieces.push(piece as Buffer);
  return Buffer.concat(pieces).toString();
}

async function send(response: ServerResponse, { status = 200, type, body }: Reply) {
  const raw = typeof body === 'string' || body instanceof Uint8Array;
  const stream = typeof body === 'object' && Symbol.asyncIterator in body;
  response.writeHead(status, {
    'content-type': type ?? (raw ? 'text/plain; charset=utf-8' : 'application/json'),
    ...(type === 'image/png' && { 'cache-control': 'max-age=604800' }),
  });
  if (stream) await pipeline(Readable.from(body), response);
  else response.end(raw ? body : JSON.stringify(body));
}

/** Plays the outside services on this computer. Port 0 takes a free one. */
export async function startStandins(port = 0): Promise<StandInServer> {
  const faults = new Map<string, Fault>();
  const requests: StandInServer['requests'] = [];
  const aisSubscriptions: ShipSubscription[] = [];

  const setFaults = (changes: Faults) => {
    for (const [service, fault] of Object.entries(changes)) {
      if (fault) faults.set(service, { ...fault });
      else faults.delete(service);
    }
  };

  /** The fault that this request meets; a counted one has then happened once more. */
  const faultOf = (service: string): Fault => {
    const name = faults.has(service) ? service : 'all';
    const fault = faults.get(name);
    if (fault?.times !== undefined && --fault.times <= 0) faults.delete(name);
    return fault ?? {};
  };

  async function control(request: IncomingMessage): Promise<Reply> {
    if (request.method === 'DELETE') faults.clear();
    if (request.method === 'POST') setFaults(v.parse(Faults, JSON.parse(await readBody(request))) as Faults);
    return { body: { faults: Object.fromEntries(faults), requests: requests.length } };
  }

  async function serve(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-allow-headers', '*');
    response.setHeader('access-control-allow-methods', 'GET, POST, DELETE, OPTIONS');
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    const url = new URL(request.url ?? '/', 'http://stand-in');
    const [, service = '', path = '/'] = /^\/(\w*)(\/.*)?$/.exec(url.pathname) ?? [];
    if (service === 'control') return send(response, await control(request));
    const standIn = STAND_INS[service as ServiceId];
    if (!standIn) return send(response, { status: 404, body: `No stand-in for "${service}"` });
    if (!(shipped as Record<string, Partial<Service>>)[service]?.fromPage) {
      response.removeHeader('access-control-allow-origin');
    }
    const asked: StandInServer['requests'][number] = { service, path: path + url.search };
    requests.push(asked);
    const fault = faultOf(service);
    if (fault.delayMs) await pause(fault.delayMs);
    if (fault.cut) return void response.destroy();
    if (standIn.refusesUnnamed && !isNamed(request)) {
      return send(response, {
        status: standIn.refusesUnnamed,
        body: 'Say who you are: Referer or User-Agent',
      });
    }
    const body = await readBody(request);
    if (body) asked.body = body;
    const ask = {
      address: `http://${request.headers.host}/${service}`,
      path: decodeURI(path),
      query: url.searchParams,
      body,
      range: request.headers.range,
      gaps: fault.gaps ?? 0,
      says: fault.says ?? [],
    };
    return send(response, failure(fault) ?? standIn.answer(ask));
  }

  const server = createServer((request, response) => {
    serve(request, response).catch((error: Error) => {
      if (response.headersSent) response.destroy();
      else response.writeHead(500).end(error.message);
    });
  });
  streamShips(server, aisSubscriptions);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // A mail address has nothing to stand in for.
  const web = Object.entries<Service>(shipped).filter(([, { url }]) => !url.includes('@'));
  const services = web.map(([id, { url, pauseMs = 0, callsAMinute }]) => {
    const base = url ? url.replace(/^\w+:\/\/[^/]+/, '') : (STAND_INS[id as ServiceId]?.base ?? '');
    // Nobody needs to wait long for a stand-in.
    const hurry = {
      ...(pauseMs > 1000 && { pauseMs: 0 }),
      ...(callsAMinute && !STAND_INS[id as ServiceId]?.hasLimits && { callsAMinute: 1e6 }),
    };
    return [id, { url: `${address}/${id}${base}`, ...hurry }];
  });
  return {
    address,
    services: Object.fromEntries(services),
    setFaults,
    requests,
    aisSubscriptions,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
