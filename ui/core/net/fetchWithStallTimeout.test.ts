import { afterEach, expect, test, vi } from 'vitest';
import { fetchWithStallTimeout } from './fetchWithStallTimeout';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Stubs `fetch` with a slow link: a chunk of the response arrives every `everyS` seconds. */
function serveSlowly(pieces: number, everyS: number, ends: boolean, bytes = 1000) {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => {
    let sent = 0;
    let timer: ReturnType<typeof setInterval>;
    const body = new ReadableStream({
      start(out) {
        signal.addEventListener('abort', () => out.error(signal.reason));
        timer = setInterval(() => {
          if (sent++ < pieces) return out.enqueue(new Uint8Array(bytes));
          clearInterval(timer);
          if (ends) out.close();
        }, everyS * 1000);
      },
      cancel: () => clearInterval(timer),
    });
    return new Response(body);
  });
}

test('a response may take minutes as long as data arrives', async () => {
  serveSlowly(20, 29, true);
  const text = fetchWithStallTimeout('https://service.test', {}).then((response) => response.text());
  await vi.advanceTimersByTimeAsync(700_000);
  expect(await text).toHaveLength(20_000);
});

test.each([
  { why: 'stalls in the middle', pieces: 2, everyS: 20, bytes: 1000, fault: 'silence' },
  { why: 'sends one byte a second', pieces: 1e6, everyS: 1, bytes: 1, fault: 'silence' }, // less than 1000 bytes in 30 s
  {
    why: 'never ends',
    pieces: 1e6,
    everyS: 1,
    bytes: 1e6,
    fault: 'larger than 30 MB',
  },
])('a response that $why is aborted', async ({ pieces, everyS, bytes, fault }) => {
  serveSlowly(pieces, everyS, false, bytes);
  const text = fetchWithStallTimeout('https://service.test', {}).then((response) => response.text());
  const failure = expect(text).rejects.toThrow(fault);
  await vi.advanceTimersByTimeAsync(130_000);
  await failure;
});
