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
import { MadeWeather, ModelTurn, type Reply, type StandIns } from './standin';

/** All stand-ins, by the id of the service that they simulate. The files in `services` export them under these names. */
const STAND_INS: StandIns = {};
const folder = join(import.meta.dirname, 'services');
for (const file of readdirSync(folder)) Object.assign(STAND_INS, await import(join(folder, file)));

/** A simulated failure of a service. It lasts until it is switched off, or for `times` requests. */
const Fault = v.strictObject({
  /** Answers with this status and an error in the body, also with status 200. */
  status: v.optional(v.number()),
  /** Closes the connection without a response. */
  cut: v.optional(v.boolean()),
  delayMs: v.optional(v.number()),
  /** Answers with a login page and status 200, as a captive portal does. */
  loginPage: v.optional(v.boolean()),
  /** Answers 429 with the service's message about that rate limit. */
  limit: v.optional(v.picklist(['Minutely', 'Hourly', 'Daily'])),
  /** Fraction of the values to leave out, from 0 to 1. */
  gaps: v.optional(v.number()),
  /** Open-Meteo answers with the model run of so many days ago. */
  runDaysAgo: v.optional(v.number()),
  /** Open-Meteo answers with this weather where it applies. */
  weather: v.optional(v.array(MadeWeather)),
  /** The language model's next replies, one for each request. After these it sends its usual replies. */
  says: v.optional(v.array(ModelTurn)),
  times: v.optional(v.number()),
});
export type Fault = v.InferOutput<typeof Fault>;
/** By service id, or "all". */
const Faults = v.record(v.string(), v.nullable(Fault));
export type Faults = Partial<Record<ServiceId | 'all', Fault | null>>;

export interface StandInServer {
  address: string;
  /** Content for a services file (`BRIVANTA_SERVICES`) that sends the requests to all services here. */
  services: Record<string, Partial<Service>>;
  /** Switches faults on, or off with null; the other services keep theirs. */
  setFaults(faults: Faults): void;
  /** All requests since the start. */
  requests: { service: string; path: string; body?: string }[];
  /** Subscriptions that clients have sent to the AIS stream. */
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

/** Whether a client identifies itself: a page by its Referer, a program by its own User-Agent. */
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

/** The faults that are switched on now, by service or "all". */
class ActiveFaults {
  private readonly faults = new Map<string, Fault>();

  set(changes: Faults) {
    for (const [service, fault] of Object.entries(changes)) {
      if (fault) this.faults.set(service, { ...fault });
      else this.faults.delete(service);
    }
  }

  clear() {
    this.faults.clear();
  }

  /** Returns the fault for the next request to a service, and counts it where `times` limits it. */
  take(service: string): Fault {
    const name = this.faults.has(service) ? service : 'all';
    const fault = this.faults.get(name);
    if (fault?.times !== undefined && --fault.times <= 0) this.faults.delete(name);
    return fault ?? {};
  }

  toJSON() {
    return Object.fromEntries(this.faults);
  }
}

/** Whether web pages may read the service's responses, as with the real service. */
const allowsPages = (service: string) =>
  (shipped as Record<string, Partial<Service>>)[service]?.fromPage === true;

/** Entries for a services file that replace the address of every outside service by its stand-in's. */
function servicesAt(address: string): StandInServer['services'] {
  // E-mail addresses have no stand-in.
  const webServices = Object.entries<Service>(shipped).filter(([, { url }]) => !url.includes('@'));
  const entries = webServices.map(([id, { url, pauseMs = 0, callsAMinute }]) => {
    const standIn = STAND_INS[id as ServiceId];
    const base = url ? url.replace(/^\w+:\/\/[^/]+/, '') : (standIn?.base ?? '');
    const withoutPacing = {
      ...(pauseMs > 1000 && { pauseMs: 0 }),
      ...(callsAMinute && !standIn?.hasLimits && { callsAMinute: 1e6 }),
    };
    return [id, { url: `${address}/${id}${base}`, ...withoutPacing }];
  });
  return Object.fromEntries(entries);
}

/** Starts a server that simulates all outside services. Port 0 means any free one. */
export async function startStandins(port = 0): Promise<StandInServer> {
  const faults = new ActiveFaults();
  const requests: StandInServer['requests'] = [];
  const aisSubscriptions: ShipSubscription[] = [];

  /** Handles /control, which switches faults from the command line. */
  async function control(request: IncomingMessage): Promise<Reply> {
    if (request.method === 'DELETE') faults.clear();
    if (request.method === 'POST') faults.set(v.parse(Faults, JSON.parse(await readBody(request))) as Faults);
    return { body: { faults, requests: requests.length } };
  }

  async function serve(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-allow-headers', '*');
    response.setHeader('access-control-allow-methods', 'GET, POST, DELETE, OPTIONS');
    if (request.method === 'OPTIONS') {
      response.writeHead(204).end();
      return;
    }
    const url = new URL(request.url ?? '/', 'http://stand-in');
    const [, service = '', path = '/'] = /^\/(\w*)(\/.*)?$/.exec(url.pathname) ?? [];
    if (service === 'control') return send(response, await control(request));
    const standIn = STAND_INS[service as ServiceId];
    if (!standIn) return send(response, { status: 404, body: `No stand-in for "${service}"` });
    if (!allowsPages(service)) response.removeHeader('access-control-allow-origin');

    const record: StandInServer['requests'][number] = { service, path: path + url.search };
    requests.push(record);
    const fault = faults.take(service);
    if (fault.delayMs) await pause(fault.delayMs);
    if (fault.cut) {
      response.destroy();
      return;
    }
    if (standIn.refusesUnnamed && !isNamed(request)) {
      const body = 'Say who you are: Referer or User-Agent';
      return send(response, { status: standIn.refusesUnnamed, body });
    }
    const body = await readBody(request);
    if (body) record.body = body;
    const standInRequest = {
      address: `http://${request.headers.host}/${service}`,
      path: decodeURI(path),
      query: url.searchParams,
      body,
      range: request.headers.range,
      gaps: fault.gaps ?? 0,
      runDaysAgo: fault.runDaysAgo,
      weather: fault.weather,
      says: fault.says ?? [],
    };
    return send(response, failure(fault) ?? standIn.answer(standInRequest));
  }

  const server = createServer((request, response) => {
    serve(request, response).catch((error: Error) => {
      if (response.headersSent) response.destroy();
      else response.writeHead(500).end(error.message);
    });
  });
  // Never closes an idle connection: on a busy computer a client could just be sending its next request on it, which would fail.
  server.keepAliveTimeout = 0;
  streamShips(server, aisSubscriptions);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return {
    address,
    services: servicesAt(address),
    setFaults: (changes) => faults.set(changes),
    requests,
    aisSubscriptions,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
