/** A long answer may take minutes on a slow link, but a dead one says nothing at all. */
const SILENCE_MS = 45_000;

/** `fetch` with a stall timeout: gives up when nothing has come for a while, also in the middle of a response. */
export async function fetchUntilSilent(address: string, how: RequestInit): Promise<Response> {
  const giveUp = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = () => clearTimeout(timer);
  const listen = () => {
    end();
    timer = setTimeout(() => giveUp.abort(new Error('Connection failed: silence')), SILENCE_MS);
  };
  listen();
  const signal = AbortSignal.any([giveUp.signal, how.signal ?? []].flat());
  const answer = await fetch(address, { ...how, signal }).finally(end);
  if (!answer.body) return answer;
  listen();
  const heard = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(piece, out) {
      listen();
      out.enqueue(piece);
    },
    flush: end,
  });
  const { status, statusText, headers } = answer;
  return new Response(answer.body.pipeThrough(heard), { status, statusText, headers });
}
