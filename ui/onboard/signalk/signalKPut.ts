import * as v from 'valibot';

/** What became of a command. */
export interface SignalKPutResult {
  state: 'COMPLETED' | 'FAILED' | 'PENDING';
  statusCode?: number;
  message?: string;
}

const Reply = v.object({
  state: v.optional(v.picklist(['COMPLETED', 'FAILED', 'PENDING']), 'COMPLETED'),
  statusCode: v.optional(v.number()),
  message: v.optional(v.string()),
  /** Where to ask about a pending command. */
  href: v.optional(v.string()),
});

const TIMEOUT_MS = 5000;
const DECISION_MS = 30_000;
const ASK_AGAIN_MS = 500;

export const failed = (message: string): SignalKPutResult => ({ state: 'FAILED', message });

/**
 * Sends a value for the own vessel once, and resolves to the result. Never rejects. Abort `overtaken` when a newer
 * command follows: the old one must not arrive after it.
 */
export const signalKPut = (
  httpUrl: string,
  path: string,
  value: unknown,
  overtaken?: AbortSignal,
): Promise<SignalKPutResult> =>
  sendOnce(`${httpUrl.replace(/\/+$/, '')}/vessels/self/${path}`, { value }, overtaken);

export async function sendOnce(
  address: string,
  body: object,
  overtaken?: AbortSignal,
): Promise<SignalKPutResult> {
  try {
    const headers = { 'Content-Type': 'application/json' };
    const command = { method: 'PUT', headers, body: JSON.stringify(body) };
    let { href, ...result } = await ask(address, overtaken, command);
    const end = Date.now() + DECISION_MS;
    while (result.state === 'PENDING' && href) {
      if (Date.now() >= end) return failed('No decision within 30 s');
      await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_MS));
      ({ href = href, ...result } = await ask(new URL(href, address).href, overtaken));
    }
    return result;
  } catch (error) {
    return failed((error as Error).message || 'PUT request failed');
  }
}

async function ask(address: string, overtaken?: AbortSignal, request: RequestInit = {}) {
  const patience = AbortSignal.timeout(TIMEOUT_MS);
  const answer = await fetch(address, {
    ...request,
    cache: 'no-store',
    signal: overtaken ? AbortSignal.any([overtaken, patience]) : patience,
  });
  const { status } = answer;
  if (!answer.ok) return { ...failed(`HTTP ${status}`), statusCode: status, href: undefined };
  const reply = v.parse(Reply, await answer.json());
  const { statusCode = status } = reply;
  return { ...reply, statusCode, state: statusCode >= 400 ? ('FAILED' as const) : reply.state };
}
