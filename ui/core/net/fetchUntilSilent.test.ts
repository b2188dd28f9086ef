import { afterEach, expect, test, vi } from 'vitest';
import { fetchUntilSilent } from './fetchUntilSilent';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A link on which one piece of the answer comes every so many seconds. */
function serveSlowly(pieces: number, everyS: number, ends: boolean) {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => {
    let sent = 0;
    const body = new ReadableStream({
      start(out) {
        signal.addEventListener('abort', () => out.error(signal.reason));
        const timer = setInterval(() => {
          if (sent++ < pieces) return out.enqueue(new TextEncoder().encode('x'));
          clearInterval(timer);
          if (ends) out.close();
        }, everyS * 1000);
      },
    });
    return new Response(body);
  });
}

test('an answer may take minutes, as long as something comes', async () => {
  serveSlowly(6, 40, true);
  const text = fetchUntilSilent('https://service.test', {}).then((answer) => answer.text());
  await vi.advanceTimersByTimeAsync(300_000);
  expect(await text).toBe('xxxxxx');
});

test('a link that dies in the middle of an answer is given up', async () => {
  serveSlowly(2, 40, false);
  const text = fetchUntilSilent('https://service.test', {}).then((answer) => answer.text());
  const given = expect(text).rejects.toThrow('silence');
  await vi.advanceTimersByTimeAsync(130_000);
  await given;
});
