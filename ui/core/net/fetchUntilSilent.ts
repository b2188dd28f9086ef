import { boundedAnswer } from '../../../common/boundedAnswer';

/** Long enough for a busy service to compute its answer. */
const SILENCE_MS = 45_000;

/** `fetch` with a stall timeout: rejects when no data has arrived for a while, also in the middle of a response. */
export async function fetchUntilSilent(address: string, init: RequestInit): Promise<Response> {
  const giveUp = new AbortController();
  const timer = setTimeout(() => giveUp.abort(new Error('Connection failed: silence')), SILENCE_MS);
  const signal = AbortSignal.any([giveUp.signal, init.signal ?? []].flat());
  return boundedAnswer(await fetch(address, { ...init, signal }).finally(() => clearTimeout(timer)));
}
