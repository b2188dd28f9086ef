import { cachedAt } from '../../../common/responseCaches';
import { countApiCalls, requestWeight } from './apiCount';

/** The weather service's limits, by the word that its refusals name them with. */
export type RateLimit = 'minute' | 'hour' | 'day';

const PAUSE_MS = 60_000;

let pause: { untilMs: number; limit: RateLimit } = { untilMs: 0, limit: 'minute' };

/** Set while the service is left alone because it refused a request. */
export const ratePause = () => (Date.now() < pause.untilMs ? pause : null);

const waiting: (() => void)[] = [];
let busy = false;

/** One request at a time, in the order of asking. Who cancels leaves the queue. */
async function waitForTurn(signal: AbortSignal | null | undefined) {
  signal?.throwIfAborted();
  if (!busy) {
    busy = true;
    return;
  }
  await new Promise<void>((resolve, reject) => {
    const enter = () => {
      signal?.removeEventListener('abort', leave);
      resolve();
    };
    const leave = () => {
      waiting.splice(waiting.indexOf(enter), 1);
      reject(signal?.reason);
    };
    waiting.push(enter);
    signal?.addEventListener('abort', leave, { once: true });
  });
}

function endTurn() {
  const next = waiting.shift();
  if (next) next();
  else busy = false;
}

const refusal = () => Response.json({ error: 'Rate limited' }, { status: 429 });

function limitIn(refusalText: string): RateLimit {
  if (/hour/i.test(refusalText)) return 'hour';
  return /dai?ly|tomorrow|month/i.test(refusalText) ? 'day' : 'minute';
}

async function send(address: string, options: RequestInit): Promise<Response> {
  const answer = await fetch(address, options).catch((error) => {
    countApiCalls(1); // it may have arrived all the same
    throw error;
  });
  if (cachedAt(answer) === null) countApiCalls(answer.ok ? requestWeight(address) : 1);
  if (answer.status === 429) {
    pause = { untilMs: Date.now() + PAUSE_MS, limit: 'minute' };
    pause.limit = limitIn(
      await answer
        .clone()
        .text()
        .catch(() => ''),
    );
  }
  return answer;
}

/**
 * The road to the public weather services: one request at a time, counted, and none for a minute after the
 * service has refused one. Whoever asks meanwhile gets a refusal made here.
 */
export async function rateLimitedFetch(address: string, options: RequestInit = {}): Promise<Response> {
  if (ratePause()) return refusal();
  await waitForTurn(options.signal);
  try {
    return ratePause() ? refusal() : await send(address, options);
  } finally {
    endTurn();
  }
}
