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

const TIMEOUT_MS = 5000;
const PENDING_TIMEOUT_MS = 30_000;
const POLL_MS = 500;

export const failed = (message: string): SignalKPutResult => ({ state: 'FAILED', message });

/**
 * Sends a value for the boat once, without a retry, and resolves to the result. Never rejects. Abort the signal when a newer
 * command follows, so that the old one can't arrive after it.
 */
export const signalKPut = (
  httpUrl: string,
  path: string,
  value: unknown,
  signal?: AbortSignal,
): Promise<SignalKPutResult> =>
  sendOnce(`${httpUrl.replace(/\/+$/, '')}/vessels/self/${path}`, { value }, signal);

/** Sends a PUT request once. When the command is pending, polls until its result is known. */
export async function sendOnce(
  address: string,
  body: object,
  signal?: AbortSignal,
): Promise<SignalKPutResult> {
  try {
    const headers = { 'Content-Type': 'application/json' };
    const command = { method: 'PUT', headers, body: JSON.stringify(body) };
    let { href, ...result } = await request(address, signal, command);
    const end = Date.now() + PENDING_TIMEOUT_MS;
    while (result.state === 'PENDING' && href) {
      if (Date.now() >= end) return failed('No decision within 30 s');
      await new Promise((resolve) => setTimeout(resolve, POLL_MS));
      ({ href = href, ...result } = await request(new URL(href, address).href, signal));
    }
    return result;
  } catch (error) {
    return failed((error as Error).message || 'PUT request failed');
  }
}

async function request(address: string, signal?: AbortSignal, options: RequestInit = {}) {
  const timeout = AbortSignal.timeout(TIMEOUT_MS);
  const response = await fetch(address, {
    ...options,
    cache: 'no-store',
    signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
  });
  const { status } = response;
  if (!response.ok) return { ...failed(`HTTP ${status}`), statusCode: status, href: undefined };
  const reply = v.parse(Reply, await response.json());
  const { statusCode = status } = reply;
  return { ...reply, statusCode, state: statusCode >= 400 ? ('FAILED' as const) : reply.state };
}
