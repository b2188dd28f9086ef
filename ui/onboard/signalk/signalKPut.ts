import * as v from 'valibot';

/** The result of a command to the boat. */
export interface SignalKPutResult {
  state: 'COMPLETED' | 'FAILED' | 'PENDING';
  statusCode?: number;
  message?: string;
}

const Reply = v.object({
  state: v.optional(v.picklist(['COMPLETED', 'FAILED', 'PENDING']), 'COMPLETED'),
  statusCode: v.optional(v.number()),
  message: v.optional(v.string()),
  /** The address at which the result of a pending command can be read. */
  href: v.optional(v.string()),
});
const Refusal = v.object({ message: v.string() });

const TIMEOUT_MS = 5000;
/** Within this time a command has a result, also if it isn't confirmed. */
const RESULT_MS = 9000;
const POLL_MS = 500;

/** Ends the wait for the result of a command, or of several that belong together. */
export const untilResult = () => AbortSignal.timeout(RESULT_MS);

export const failed = (message: string): SignalKPutResult => ({ state: 'FAILED', message });

/** Whether a command was refused. Another one that failed may have reached the boat all the same. */
export const isRefused = ({ state, statusCode = 500 }: SignalKPutResult) =>
  state === 'FAILED' && statusCode < 500;

/** Whether the boat reports that she has carried out a command; null if she reports nothing of the kind. */
export type ReportOfBoat = (signal: AbortSignal) => Promise<boolean | null>;

export const addressOf = (httpUrl: string, path: string) =>
  `${httpUrl.replace(/\/+$/, '')}/vessels/self/${path}`;

/**
 * Sends a value for the boat once, without a retry, and resolves to the result. Never rejects. Abort the signal when a newer
 * command follows, so that the old one can't arrive after it.
 */
export const signalKPut = (
  httpUrl: string,
  path: string,
  value: unknown,
  signal?: AbortSignal,
  reportOfBoat?: ReportOfBoat,
): Promise<SignalKPutResult> => sendOnce(addressOf(httpUrl, path), { value }, signal, reportOfBoat);

/**
 * Sends a PUT request once, and waits for its result. With a `reportOfBoat` the command is completed only when
 * she reports it: a server also says so when it has just passed on the command.
 */
export async function sendOnce(
  address: string,
  body: object,
  signal = untilResult(),
  reportOfBoat?: ReportOfBoat,
): Promise<SignalKPutResult> {
  try {
    const headers = { 'Content-Type': 'application/json' };
    const command = { method: 'PUT', headers, body: JSON.stringify(body) };
    let { href, ...result } = await request(address, signal, command);
    if (result.state === 'FAILED') return result;
    for (;;) {
      const isReported = await reportOfBoat?.(signal);
      if (isReported) return { ...result, state: 'COMPLETED' };
      if (result.state === 'COMPLETED' && isReported !== false) return result;
      if (result.state === 'FAILED') return failed(result.message ?? 'Not confirmed');
      await new Promise((resolve) => setTimeout(resolve, POLL_MS));
      if (result.state === 'PENDING' && href)
        ({ href = href, ...result } = await request(new URL(href, address).href, signal));
      else signal.throwIfAborted();
    }
  } catch (error) {
    return failed((error as Error).message || 'PUT request failed');
  }
}

async function request(address: string, signal: AbortSignal, options: RequestInit = {}) {
  const response = await fetch(address, {
    ...options,
    cache: 'no-store',
    signal: AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]),
  });
  const { status } = response;
  if (!response.ok) {
    const refusal = v.safeParse(Refusal, await response.json().catch(() => null));
    const message = refusal.success ? refusal.output.message : `HTTP ${status}`;
    return { ...failed(message), statusCode: status, href: undefined };
  }
  const reply = v.parse(Reply, await response.json());
  const { statusCode = status } = reply;
  return { ...reply, statusCode, state: statusCode >= 400 ? ('FAILED' as const) : reply.state };
}
