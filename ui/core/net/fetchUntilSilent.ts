import { boundedAnswer } from '../../../common/boundedAnswer';

/** A busy service may think for a while, but a dead link says nothing at all. */
const SILENCE_MS = 45_000;

/** `fetch` with a stall timeout: gives up when nothing has come for a while, also in the middle of a response. */
export async function fetchUntilSilent(address: string, how: RequestInit): Promise<Response> {
  const giveUp = new AbortController();
  const timer = setTimeout(() => giveUp.abort(new Error('Connection failed: silence')), SILENCE_MS);
  const signal = AbortSignal.any([giveUp.signal, how.signal ?? []].flat());
  return boundedAnswer(await fetch(address, { ...how, signal }).finally(() => clearTimeout(timer)));
}
