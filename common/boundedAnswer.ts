/** What is read whole: 200 MB from every service would end the window, alarms included. */
const MOST_BYTES = 30e6;
/** Anything slower counts as silence. A satellite telephone brings 300 bytes a second. */
const LEAST_BYTES = 1000;
const WITHIN_MS = 30_000;

/** The same answer, whose body fails when it grows too large or nothing to speak of comes any more. It may take for ever. */
export function boundedAnswer(answer: Response, mostBytes = MOST_BYTES): Response {
  if (!answer.body) return answer;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let all = 0;
  let heard = 0;
  const listen = (out: TransformStreamDefaultController) => {
    clearTimeout(timer);
    heard = 0;
    timer = setTimeout(() => out.error(new Error('Connection failed: silence')), WITHIN_MS);
  };
  const bounds = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    start: listen,
    transform(piece, out) {
      all += piece.length;
      heard += piece.length;
      if (heard >= LEAST_BYTES) listen(out);
      if (all <= mostBytes) return out.enqueue(piece);
      clearTimeout(timer);
      out.error(new Error(`The answer is larger than ${mostBytes / 1e6} MB`));
    },
    flush: () => clearTimeout(timer),
  });
  const { status, statusText, headers } = answer;
  return new Response(answer.body.pipeThrough(bounds), { status, statusText, headers });
}
