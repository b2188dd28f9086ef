import { boundedResponse } from '../../../common/boundedResponse';

/** Long enough for a busy service to compute its response. */
const STALL_MS = 45_000;

/** `fetch` with a stall timeout: rejects when no data has arrived for a while, also in the middle of a response. */
export async function fetchWithStallTimeout(
  address: string,
  init: RequestInit,
  stallMs = STALL_MS,
): Promise<Response> {
  const stalled = new AbortController();
  const timer = setTimeout(() => stalled.abort(new Error('Connection failed: silence')), stallMs);
  const signal = AbortSignal.any([stalled.signal, init.signal ?? []].flat());
  // This timer ends with the headers. From then on `boundedResponse` watches the data.
  const response = await fetch(address, { ...init, signal }).finally(() => clearTimeout(timer));
  return boundedResponse(response, { silenceMs: stallMs });
}
