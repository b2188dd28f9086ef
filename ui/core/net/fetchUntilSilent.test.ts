import { afterEach, expect, test, vi } from 'vitest';
import { fetchUntilSilent } from './fetchUntilSilent';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A link on which one piece of the answer comes every so many seconds. */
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

test('an answer may take minutes, as long as something comes', async () => {
  serveSlowly(20, 29, true);
  const text = fetchUntilSilent('https://service.test', {}).then((answer) => answer.text());
  await vi.advanceTimersByTimeAsync(700_000);
  expect(await text).toHaveLength(20_000);
});

test.each([
  { why: 'dies in the middle', pieces: 2, everyS: 20, bytes: 1000, fault: 'silence' },
  { why: 'brings a blank a second', pieces: 1e6, everyS: 1, bytes: 1, fault: 'silence' },
  {
    why: 'brings more than anybody can hold',
    pieces: 1e6,
    everyS: 1,
    bytes: 1e6,
    fault: 'larger than 30 MB',
  },
])('an answer that $why is given up', async ({ pieces, everyS, bytes, fault }) => {
  serveSlowly(pieces, everyS, false, bytes);
  const text = fetchUntilSilent('https://service.test', {}).then((answer) => answer.text());
  const given = expect(text).rejects.toThrow(fault);
  await vi.advanceTimersByTimeAsync(130_000);
  await given;
});
