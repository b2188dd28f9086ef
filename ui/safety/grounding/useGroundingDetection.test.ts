import { expect, test, vi } from 'vitest';
import { startEachTestAt, startProgram } from '../programForTests';

startEachTestAt('2026-06-13T12:00:00Z');

async function start() {
  const program = await startProgram();
  const anchor = await import('../anchor/useAnchorAlarm');
  const grounding = await import('./useGroundingDetection');
  const close = grounding.openGrounding();
  /** Reports this speed over ground every second. */
  const sail = (knots: number, seconds: number, lat = 48.6) => {
    for (let i = 0; i < seconds; i++) {
      program.boatGoes(knots, lat, -2);
      vi.advanceTimersByTime(1000);
    }
  };
  const alarm = program.sounds; // also returns the grounding alarm, which makes no sound
  return { ...grounding, ...anchor, sail, close, alarm, state: grounding.useGroundingDetection.getState };
}

test('a boat that was under way and stands still for two minutes may be aground, until it moves or the sailor denies it', async () => {
  const { sail, state, dismiss } = await start();
  sail(0, 300);
  expect(state().detected).toBe(false); // it lay there from the start
  sail(5, 5);
  sail(0.1, 115);
  expect(state()).toMatchObject({ detected: false, hasMoved: true });
  sail(0.1, 15);
  expect(state().detected).toBe(true);
  sail(0.5, 10); // waves rock it
  sail(0.1, 10);
  expect(state()).toMatchObject({ detected: true });
  expect(state().stationarySec).toBeGreaterThan(130);
  dismiss();
  sail(0, 300);
  expect(state().detected).toBe(false);
  sail(5, 5);
  sail(0, 130);
  expect(state().detected).toBe(true);
});

test.each([-3_600_000, -30_000])(
  'setting the clock by %d ms doesn’t change how long the boat has stood still',
  async (ms) => {
    const { sail, state } = await start();
    sail(5, 5);
    await vi.advanceTimersByTimeAsync(0);
    sail(0, 130);
    vi.setSystemTime(Date.now() + ms);
    await vi.advanceTimersByTimeAsync(10_000);
    sail(0, 10);
    expect(state().detected).toBe(true);
    expect(state().stationarySec).toBeGreaterThan(140);
    expect(state().stationarySec).toBeLessThan(155);
  },
);

test('an hour without positions doesn’t count as standing still', async () => {
  const { sail, state } = await start();
  sail(5, 5);
  sail(0.1, 20);
  vi.advanceTimersByTime(3_600_000);
  sail(0.1, 20);
  expect(state().detected).toBe(false);
});

test('a boat at anchor, or weighing the anchor, is not aground', async () => {
  const { sail, state, dropAnchor, weighAnchor } = await start();
  sail(5, 5);
  dropAnchor(48.6, -2);
  sail(0, 300);
  expect(state().detected).toBe(false);
  weighAnchor();
  sail(0, 300);
  expect(state().detected).toBe(false);
  sail(5, 5);
  sail(0, 130);
  expect(state().detected).toBe(true);
});

test('the grounding alarm waits until the man-overboard alarm is cancelled', async () => {
  const { sail, alarm } = await start();
  const { trigger, cancel } = await import('../mob/useManOverboard');
  sail(5, 5);
  trigger();
  sail(0, 300);
  expect(alarm()).toBe('mob');
  cancel();
  expect(alarm()).toBeNull();
  sail(0, 10);
  expect(alarm()).toBe('aground');
});

test.each([
  { outcome: 'still suspected if the boat is at the same place', lat: 48.6, detected: true },
  { outcome: 'no longer suspected if the boat is elsewhere', lat: 48.7, detected: false },
])('after a restart a grounding is $outcome', async ({ lat, detected }) => {
  const { sail, close } = await start();
  sail(5, 5);
  sail(0, 130);
  close();
  const next = await start();
  next.sail(0, 10, lat);
  expect(next.state().detected).toBe(detected);
});
