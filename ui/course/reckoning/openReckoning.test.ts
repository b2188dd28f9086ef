import { afterEach, expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { stubStorage } from '../../core/store/storageForTests';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  { clock: 'right', byMs: 0 },
  { clock: 'set back by an hour', byMs: -HOUR_MS },
  { clock: 'set forward by an hour', byMs: HOUR_MS },
])('after six minutes without the program, the reckoning goes on without a fix, by a clock $clock', async ({ byMs }) => {
  const savedAt = Date.parse('2026-12-30T12:00Z');
  const pauseMs = 0.1 * HOUR_MS;
  vi.useFakeTimers({ now: savedAt + pauseMs + byMs });
  vi.resetModules();
  const storage = stubStorage();
  const fix = { lat: 40, lng: -30, at: savedAt - 48 * HOUR_MS };
  const reckoned = { lat: 44, lng: -30, at: savedAt, steeredAt: savedAt, speedKn: 5, blindNm: 0, fix };
  storage.set('brivanta-reckoning', JSON.stringify(reckoned));
  const upMs = 72 * HOUR_MS;
  const reading = { startedAt: savedAt - upMs, upMs, seenAt: savedAt };
  storage.set('brivanta-computer-start', JSON.stringify(reading));
  const getUptimeMs = async () => upMs + pauseMs;
  vi.stubGlobal('desktopBridge', { isDesktop: true, app: { getUptimeMs } });
  const { useReckoning } = await import('../../core/session/useReckoning');
  const { openReckoning } = await import('./openReckoning');
  const close = openReckoning();
  await vi.advanceTimersByTimeAsync(1000);
  close();
  const now = Date.now();
  expect(useReckoning.getState().reckoned).toMatchObject({
    lat: 44,
    at: now,
    fix: { at: now - 1000 - pauseMs - 48 * HOUR_MS },
    blindNm: expect.closeTo(1, 2), // six minutes at up to 10 knots
  });
}); // biome-ignore format: a table
