/*
 * Simulates a slow connection to the radar service to check how `loadRadarTile` paces its
 * requests. The replaced `fetch` passes each path to `rainviewer.answer` and counts refused and
 * served requests, while the test moves fake time forward. 13 frames of 30 tiles are preloaded one
 * after another, and meanwhile the chart moves once a minute.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { rainviewer } from '../../../tools/standins/services/imagery';
import { stubStorage } from '../../core/store/storageForTests';

const MINUTE_MS = 60_000;
/** Number of tiles in a usual window. */
const TILES = 30;
/** Number of images of the last two hours. */
const FRAMES = 13;
const HOST = 'http://radar.test/rainviewer';

let refused: number;
let served: number;

beforeEach(() => {
  // Makes the import inside the test load its modules anew, so no state that they hold is left
  // from before.
  vi.resetModules();
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 20, 12) });
  stubStorage();
  refused = 0;
  served = 0;
  // The delay runs from 50 to 950 ms, depending on the number of tiles served so far.
  vi.stubGlobal('fetch', async (address: string) => {
    // On a bad link some requests take longer to arrive than others.
    await new Promise((resolve) => setTimeout(resolve, 50 + (served % 7) * 150));
    const path = new URL(address).pathname.replace('/rainviewer', '');
    const { status = 200 } = rainviewer.answer({
      address: '',
      query: new URLSearchParams(),
      body: '',
      gaps: 0,
      path,
    });
    if (status === 429) refused++;
    if (status === 200) served++;
    return new Response('', { status });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('preloading keeps to the limit of the service, and a moved chart still gets its tiles soon', async () => {
  const { loadRadarTile } = await import('./loadRadarTile');
  const load = (frame: number, isShown: boolean, column = 0) =>
    Promise.all(
      Array.from({ length: TILES }, (_, y) => {
        const framePath = `/v2/radar/${1_797_760_200 - 600 * frame}`;
        const coords = { x: column, y, z: 5 };
        return loadRadarTile({ host: HOST, framePath, coords, isShown }, new AbortController().signal);
      }),
    );
  const loadAll = async () => {
    for (let frame = 0; frame < FRAMES; frame++) await load(frame, frame === 0);
  };
  const loading = loadAll();
  const waits: number[] = [];
  for (let minute = 1; minute <= 5; minute++) {
    await vi.advanceTimersByTimeAsync(MINUTE_MS / 2);
    const movedAt = Date.now();
    // Not awaited, because its timers only run when the clock is advanced below. Each minute has
    // its own column, so these tiles can't come from the cache.
    void load(0, true, minute).then(() => waits.push(Date.now() - movedAt));
    await vi.advanceTimersByTimeAsync(MINUTE_MS / 2);
  }
  expect(refused).toBe(0);
  expect(waits).toHaveLength(5);
  expect(Math.max(...waits)).toBeLessThan(35_000); // far less than the minutes that all frames take
  await vi.advanceTimersByTimeAsync(2 * MINUTE_MS);
  await loading;
  // 13 frames and 5 moves of 30 tiles each: 540 tiles, each served once.
  expect(served).toBe((FRAMES + 5) * TILES);
  await load(3, false); // from the cache
  expect(served).toBe((FRAMES + 5) * TILES);
});
