/** Size limit of a response that is read into memory. Without one, a few huge responses would crash the window, alarms included. */
const MAX_BYTES = 30e6;
/** Fewer bytes than this within the time of silence count as a dead connection. A satellite telephone receives 300 bytes a second. */
const MIN_BYTES = 1000;
const SILENCE_MS = 30_000;

/**
 * Returns the same response with a body that fails when it grows too large or when the connection has stalled. The whole
 * download has no time limit.
 */
export function boundedResponse(
  response: Response,
  { maxBytes = MAX_BYTES, silenceMs = SILENCE_MS }: { maxBytes?: number; silenceMs?: number } = {},
): Response {
  if (!response.body) return response;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let totalBytes = 0;
  let bytesSinceTimer = 0;
  const restartTimer = (out: TransformStreamDefaultController) => {
    clearTimeout(timer);
    bytesSinceTimer = 0;
    timer = setTimeout(() => out.error(new Error('Connection failed: silence')), silenceMs);
  };
  const bounds = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    start: restartTimer,
    transform(piece, out) {
      totalBytes += piece.length;
      bytesSinceTimer += piece.length;
      if (bytesSinceTimer >= MIN_BYTES) restartTimer(out);
      if (totalBytes <= maxBytes) return out.enqueue(piece);
      clearTimeout(timer);
      out.error(new Error(`The answer is larger than ${maxBytes / 1e6} MB`));
    },
    flush: () => clearTimeout(timer),
  });
  const { status, statusText, headers } = response;
  return new Response(response.body.pipeThrough(bounds), { status, statusText, headers });
}
