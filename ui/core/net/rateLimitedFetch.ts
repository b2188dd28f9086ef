import { cachedAt, SKIP_CACHE, UNANSWERED } from '../../../common/responseCaches';
import type { Service, ServiceId } from '../../../common/services';
import { countApiCalls, requestWeight } from './apiCount';
import { resolveApiProxyPort, serviceAddress } from './apiProxy';
import { fetchWithStallTimeout } from './fetchWithStallTimeout';
import { NoConnection } from './NoConnection';
import { pause } from './pause';
import { service } from './services';

/** Sends requests to outside services, within the rate limits of `config/services.json`. */

/** The period of the rate limit that a service says is used up. */
export type RateLimit = 'minute' | 'hour' | 'day';

export interface FetchOptions {
  signal?: AbortSignal;
  headers?: Record<string, string>;
  /** Sent as JSON. */
  body?: object;
  /** Replaces the service's URL, for services whose responses contain links to other servers. */
  address?: string;
  /** Bulk or background request: all others go first. */
  isLowPriority?: boolean;
  /** Requests a new response even if the host has a fresh one in its cache. */
  skipCache?: boolean;
  /** Called when the limit for a minute is used up, with the time at which the request will be sent. */
  onWait?: (untilMs: number) => void;
}

/** A request in a queue. */
interface Turn extends FetchOptions {
  /** Cost against the limit for a minute; 0 once it was served from a cache. */
  weight: number;
  /** Monotonic milliseconds (`performance.now`): unaffected when the clock is set. */
  startedAt: number;
  start(): void;
}

/** The request queue of one service, or of several that share their limits. */
interface Queue {
  /** The service's record with its rate limits. */
  terms: Service;
  waiting: Turn[];
  /** Number of requests without a response yet. */
  underWay: number;
  /** Monotonic milliseconds. */
  lastResponseAt: number;
  /** The requests of the last minute. */
  started: Turn[];
  pause: { untilMs: number; limit: RateLimit };
  timer?: ReturnType<typeof setTimeout>;
}

const MINUTE_MS = 60_000;
/** Maximum number of attempts for a request that is refused for a minute each time. */
const ATTEMPTS = 3;
/** Share of the limit for a minute that low-priority requests don't use. */
const RESERVED_SHARE = 0.1;

/** The status of the host's response when it can't reach the service. */
export const BAD_GATEWAY = 502;

/** The queues by service; one set for the whole program. */
const queues = new Map<string, Queue>();

function queueOf(id: ServiceId): Queue {
  const name = (service(id).sharesLimitsWith ?? id) as ServiceId;
  const existing = queues.get(name);
  if (existing) return existing;
  const queue: Queue = {
    terms: service(name),
    waiting: [],
    underWay: 0,
    lastResponseAt: Number.NEGATIVE_INFINITY,
    started: [],
    pause: { untilMs: 0, limit: 'minute' },
  };
  queues.set(name, queue);
  return queue;
}

/** Whether the service is in a back-off. One that lasts over a minute was set before the computer's clock was set back. */
function isPaused({ pause }: Queue): boolean {
  const remainingMs = pause.untilMs - Date.now();
  return remainingMs > 0 && remainingMs <= MINUTE_MS;
}

/** The back-off after a service refused a request; null when there is none. */
export const ratePause = (id: ServiceId) => (isPaused(queueOf(id)) ? queueOf(id).pause : null);

/** The monotonic time from which the limit for a minute allows a request; 0 if it does already. */
function allowedFrom({ terms, started }: Queue, { weight, isLowPriority }: Turn): number {
  const { callsAMinute = Number.POSITIVE_INFINITY } = terms;
  const allowance = isLowPriority ? callsAMinute * (1 - RESERVED_SHARE) : callsAMinute;
  let used = started.reduce((sum, turn) => sum + turn.weight, 0);
  let allowedAt = 0;
  for (const turn of started) {
    if (used + weight <= allowance) break;
    used -= turn.weight;
    allowedAt = turn.startedAt + MINUTE_MS;
  }
  return allowedAt;
}

/** Starts as many waiting requests as the service's terms allow, and sets a timer for the next one. */
function startNext(queue: Queue) {
  clearTimeout(queue.timer);
  const now = performance.now();
  const { terms, waiting } = queue;
  const next = waiting.find(({ isLowPriority }) => !isLowPriority) ?? waiting[0];
  if (!next || queue.underWay >= (terms.requestsAtATime ?? Number.POSITIVE_INFINITY)) return;
  queue.started = queue.started.filter(({ startedAt }) => now - startedAt < MINUTE_MS);
  const allowedAt = allowedFrom(queue, next);
  const startsAt = Math.max(allowedAt, queue.lastResponseAt + (terms.pauseMs ?? 0));
  // During a back-off requests start at once, because they are refused without being sent.
  if (startsAt > now && !isPaused(queue)) {
    if (allowedAt > now) next.onWait?.(Date.now() + allowedAt - now);
    queue.timer = setTimeout(startNext, startsAt - now, queue);
    return;
  }
  waiting.splice(waiting.indexOf(next), 1);
  queue.underWay++;
  queue.started.push(next);
  next.startedAt = now;
  next.start();
  startNext(queue);
}

/** Waits in the queue until the request may be sent. A cancelled request leaves the queue and rejects. */
async function takeTurn(queue: Queue, options: FetchOptions, weight: number): Promise<Turn> {
  const { signal } = options;
  signal?.throwIfAborted();
  return new Promise((resolve, reject) => {
    const leave = () => {
      queue.waiting.splice(queue.waiting.indexOf(turn), 1);
      reject(signal?.reason);
      startNext(queue);
    };
    const start = () => {
      signal?.removeEventListener('abort', leave);
      resolve(turn);
    };
    const turn: Turn = { ...options, weight, startedAt: 0, start };
    signal?.addEventListener('abort', leave, { once: true });
    queue.waiting.push(turn);
    startNext(queue);
  });
}

const refusal = () => Response.json({ error: 'Rate limited' }, { status: 429 });

/** Which limit is used up, according to the text of a refusal. */
function limitIn(refusalText: string): RateLimit {
  if (/hour/i.test(refusalText)) return 'hour';
  return /dai?ly|tomorrow|month/i.test(refusalText) ? 'day' : 'minute';
}

function requestInit({ headers, signal, body }: Turn): RequestInit {
  // Without "no-store" the browser's HTTP cache could return an old response as a new one.
  const init: RequestInit = { headers, signal, cache: 'no-store' };
  if (!body) return init;
  return {
    ...init,
    method: 'POST',
    body: JSON.stringify(body),
    headers: { ...headers, 'Content-Type': 'application/json' },
  };
}

/** The calls that the service has counted for a request with this response. */
function countedWeight(response: Response, weight: number): number {
  if (response.headers.has(UNANSWERED)) return weight; // the host has sent the request, and got no response
  const wasSent = cachedAt(response) === null && response.status !== BAD_GATEWAY;
  if (!wasSent) return 0;
  return response.ok ? weight : 1;
}

/** Sends a request whose turn has come, and counts its calls. A refusal (429) starts a back-off for the whole queue. */
async function send(id: ServiceId, path: string, queue: Queue, turn: Turn): Promise<Response> {
  const address = turn.address ?? serviceAddress(id);
  const count = (weight: number) => {
    turn.weight = weight;
    if (queue.terms.callsADay) countApiCalls(weight);
  };
  const { url, addressSetting } = service(id);
  // The host has its own timeout, and responds only when it has the whole response.
  const isDirect = turn.address !== undefined || address === url || addressSetting !== undefined;
  const request = isDirect ? fetchWithStallTimeout : fetch;
  if (turn.skipCache && !isDirect) turn.headers = { ...turn.headers, [SKIP_CACHE]: '1' };
  const response = await request(address + path, requestInit(turn)).catch((error) => {
    // A TypeError means that there is no connection. After any other error the service may have received it.
    count(error instanceof TypeError ? 0 : turn.weight);
    throw error;
  });
  count(countedWeight(response, turn.weight));
  if (response.status === 429) {
    queue.pause = { untilMs: Date.now() + MINUTE_MS, limit: 'minute' };
    const refusalText = await response
      .clone()
      .text()
      .catch(() => '');
    queue.pause.limit = limitIn(refusalText);
  }
  return response;
}

/**
 * Sends a request as soon as the service's rate limits allow it. After the service has refused one, all requests of the next
 * minute get status 429 without being sent. `path` is appended to the service's URL.
 */
export async function rateLimitedFetch(
  id: ServiceId,
  path: string,
  options: FetchOptions = {},
): Promise<Response> {
  await resolveApiProxyPort();
  const queue = queueOf(id);
  if (isPaused(queue)) return refusal();
  const turn = await takeTurn(queue, options, requestWeight(path));
  try {
    return isPaused(queue) ? refusal() : await send(id, path, queue, turn);
  } finally {
    queue.underWay--;
    queue.lastResponseAt = performance.now();
    startNext(queue);
  }
}

/**
 * Fetches a file from an outside service. For data use `ask`, which also validates and caches it. Retries after a refusal for
 * a minute; one for an hour or a day is returned. Rejects with `NoConnection` if the service can't be reached.
 */
export async function fetchService(
  id: ServiceId,
  path: string,
  options: FetchOptions = {},
): Promise<Response> {
  for (let attempt = 1; ; attempt++) {
    const response = await rateLimitedFetch(id, path, options).catch(() => null);
    options.signal?.throwIfAborted();
    if (!response || response.status === BAD_GATEWAY) throw new NoConnection(service(id).name ?? id);
    const refusal = response.status === 429 ? ratePause(id) : null;
    if (refusal?.limit !== 'minute' || attempt === ATTEMPTS) return response;
    options.onWait?.(refusal.untilMs);
    await pause(refusal.untilMs - Date.now(), options.signal);
  }
}
