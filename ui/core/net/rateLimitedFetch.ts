import { cachedAt, UNANSWERED } from '../../../common/responseCaches';
import type { Service, ServiceId } from '../../../common/services';
import { countApiCalls, requestWeight } from './apiCount';
import { resolveApiProxyPort, serviceAddress } from './apiProxy';
import { fetchUntilSilent } from './fetchUntilSilent';
import { NoConnection } from './NoConnection';
import { pause } from './pause';
import { service } from './services';

/** A service's rate limits, by the word that its refusals name them with. */
export type RateLimit = 'minute' | 'hour' | 'day';

export interface FetchOptions {
  signal?: AbortSignal;
  headers?: Record<string, string>;
  /** Sent as JSON. */
  body?: object;
  /** In place of the service's own, where its answers name another one. */
  address?: string;
  /** Bulk or background request: whatever else the sailor asks goes first. */
  isLowPriority?: boolean;
  /** Called with the time until which a full minute has to be waited out. */
  onWait?: (untilMs: number) => void;
}

interface Turn extends FetchOptions {
  /** Its cost against the minute's limit; nothing when it was answered from a cache. */
  weight: number;
  /** Monotonic milliseconds (`performance.now`): unaffected when the clock is set. */
  startedAt: number;
  start(): void;
}

/** The request queue of one service, or of several that share their limits. */
interface Queue {
  terms: Service;
  waiting: Turn[];
  underWay: number;
  lastAnswerAt: number;
  started: Turn[];
  pause: { untilMs: number; limit: RateLimit };
  timer?: ReturnType<typeof setTimeout>;
}

const MINUTE_MS = 60_000;
/** Retries after a refusal for the minute, but not for ever. */
const ATTEMPTS = 3;
/** Share of the minute's limit that background requests leave to the sailor. */
const LEFT_TO_SAILOR = 0.1;

/** So the host answers when it can't reach the service. */
export const BAD_GATEWAY = 502;

const queues = new Map<string, Queue>();

function queueOf(id: ServiceId): Queue {
  const name = (service(id).sharesLimitsWith ?? id) as ServiceId;
  const known = queues.get(name);
  if (known) return known;
  const queue: Queue = {
    terms: service(name),
    waiting: [],
    underWay: 0,
    lastAnswerAt: Number.NEGATIVE_INFINITY,
    started: [],
    pause: { untilMs: 0, limit: 'minute' },
  };
  queues.set(name, queue);
  return queue;
}

/** A pause that ends later than in a minute was set before the computer's clock was put right. */
function isPaused({ pause }: Queue): boolean {
  const left = pause.untilMs - Date.now();
  return left > 0 && left <= MINUTE_MS;
}

/** The back-off after a service refused a request; null when there is none. */
export const ratePause = (id: ServiceId) => (isPaused(queueOf(id)) ? queueOf(id).pause : null);

/** When the minute's limit has room for a request. */
function hasRoomAt({ terms, started }: Queue, { weight, isLowPriority }: Turn): number {
  const { callsAMinute = Number.POSITIVE_INFINITY } = terms;
  const allowance = isLowPriority ? callsAMinute * (1 - LEFT_TO_SAILOR) : callsAMinute;
  let used = started.reduce((sum, turn) => sum + turn.weight, 0);
  let from = 0;
  for (const turn of started) {
    if (used + weight <= allowance) break;
    used -= turn.weight;
    from = turn.startedAt + MINUTE_MS;
  }
  return from;
}

function startNext(queue: Queue) {
  clearTimeout(queue.timer);
  const now = performance.now();
  const { terms, waiting } = queue;
  const next = waiting.find(({ isLowPriority }) => !isLowPriority) ?? waiting[0];
  if (!next || queue.underWay >= (terms.requestsAtATime ?? Number.POSITIVE_INFINITY)) return;
  queue.started = queue.started.filter(({ startedAt }) => now - startedAt < MINUTE_MS);
  const roomAt = hasRoomAt(queue, next);
  const startsAt = Math.max(roomAt, queue.lastAnswerAt + (terms.pauseMs ?? 0));
  if (startsAt > now && !isPaused(queue)) {
    if (roomAt > now) next.onWait?.(Date.now() + roomAt - now);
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

/** a cancelled request leaves the queue */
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

function limitIn(refusalText: string): RateLimit {
  if (/hour/i.test(refusalText)) return 'hour';
  return /dai?ly|tomorrow|month/i.test(refusalText) ? 'day' : 'minute';
}

async function send(id: ServiceId, path: string, queue: Queue, turn: Turn): Promise<Response> {
  const address = turn.address ?? serviceAddress(id);
  const count = (weight: number) => {
    turn.weight = weight;
    if (queue.terms.callsADay) countApiCalls(weight);
  };
  // The browser's HTTP cache would give old answers as new ones.
  const { headers, signal, body } = turn;
  const sent = body && {
    method: 'POST',
    body: JSON.stringify(body),
    headers: { ...headers, 'Content-Type': 'application/json' },
  };
  const how = { headers, signal, cache: 'no-store', ...sent } as const;
  const { url, addressSetting } = service(id);
  // The host has its own timeout, and responds only when it has everything.
  const request = address === url || addressSetting ? fetchUntilSilent : fetch;
  const answer = await request(address + path, how).catch((error) => {
    count(error instanceof TypeError ? 0 : turn.weight); // it may have arrived, unless there is no way out
    throw error;
  });
  const isUnsent = cachedAt(answer) !== null || answer.status === BAD_GATEWAY;
  const isUnanswered = answer.headers.has(UNANSWERED);
  count(isUnanswered ? turn.weight : isUnsent ? 0 : answer.ok ? turn.weight : 1);
  if (answer.status === 429) {
    queue.pause = { untilMs: Date.now() + MINUTE_MS, limit: 'minute' };
    queue.pause.limit = limitIn(
      await answer
        .clone()
        .text()
        .catch(() => ''),
    );
  }
  return answer;
}

/**
 * Sends a request when the service's terms allow it, and none for a minute after it has refused one: until then
 * requests are refused here. `path` follows the service's address.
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
    queue.lastAnswerAt = performance.now();
    startNext(queue);
  }
}

/**
 * The gateway to every outside service. Retries after a refusal for the minute; one for an hour or a day is returned.
 * For data, as opposed to files, use `ask`. Rejects with `NoConnection` when nothing comes.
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
