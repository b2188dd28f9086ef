/*
 * Drives the grounding detection with made-up positions and a fake clock, and checks the resulting
 * state and alarm. `start` opens the detection and returns helpers; `sail` reports a position
 * every second and moves the clock on, which also fires the detection's five-second checks. Runs
 * of 30 s at 5 knots carry the boat about 77 m, past the 50 m that count as having left, and 130 s
 * of rest exceed the default threshold of 120 s.
 */
import { expect, test, vi } from 'vitest';
import { startEachTestAt, startProgram } from '../programForTests';

startEachTestAt('2026-06-13T12:00:00Z');

async function start() {
  const program = await startProgram();
  const anchor = await import('../anchor/useAnchorAlarm');
  const grounding = await import('./useGroundingDetection');
  const close = grounding.openGrounding();
  // Degrees of latitude covered so far; kept between calls, so a boat that slows down stays where
  // it got to.
  let sailed = 0;
  /** Reports this speed over ground every second. Above a knot the boat sails north. */
  const sail = (knots: number, seconds: number, lat = 48.6) => {
    for (let i = 0; i < seconds; i++) {
      // A knot is one minute of latitude an hour: 30 s at 5 knots add 150 / 3600 / 60, about
      // 0.0007 degrees.
      if (knots > 1) sailed += knots / 3600 / 60;
      program.boatGoes(knots, lat + sailed, -2);
      vi.advanceTimersByTime(1000);
    }
  };
  /** A receiver at rest reports this speed for a second. */
  const report = (knots: number) => {
    // `sailed` stays as it is, so the boat is no farther from its stop, and the speed alone can't
    // count as being under way.
    program.boatGoes(knots, 48.6 + sailed, -2);
    vi.advanceTimersByTime(1000);
  };
  const alarm = program.sounds; // also returns the grounding alarm, which makes no sound
  return {
    ...grounding,
    ...anchor,
    sail,
    report,
    close,
    alarm,
    state: grounding.useGroundingDetection.getState,
  };
}

test('a boat that was under way and stands still for two minutes may be aground, until it moves or the sailor denies it', async () => {
  const { sail, state, dismiss } = await start();
  sail(0, 300);
  expect(state().detected).toBe(false); // it lay there from the start
  sail(5, 30);
  sail(0.1, 115);
  expect(state()).toMatchObject({ detected: false, hasMoved: true });
  sail(0.1, 15);
  expect(state().detected).toBe(true);
  sail(0.5, 10); // waves rock it
  sail(0.1, 10);
  expect(state()).toMatchObject({ detected: true });
  // 150 s have passed since the stop. Had the rocking reset it, only about 10 would be left.
  expect(state().stationarySec).toBeGreaterThan(130);
  dismiss();
  // Far longer than the threshold, so only `isDismissed` holds the suspicion back.
  sail(0, 300);
  expect(state().detected).toBe(false);
  sail(5, 30);
  sail(0, 130);
  expect(state().detected).toBe(true);
});

test('a single reading of two knots neither ends a grounding nor the answer that the boat isn’t aground', async () => {
  const { sail, report, state, dismiss } = await start();
  sail(5, 30);
  sail(0, 130);
  report(2);
  expect(state().detected).toBe(true);
  dismiss();
  report(2);
  sail(0, 300);
  expect(state().detected).toBe(false);
});

test.each([
  { path: 'belowKeel', depth: 3.5, detected: false },
  { path: 'belowKeel', depth: 0.5, detected: true },
  { path: 'belowTransducer', depth: 3.5, detected: true }, // 2 m below a keel of 1.5 m
  { path: 'belowTransducer', depth: 20, detected: false },
])(
  'a boat that stands still with $depth m $path is aground: $detected',
  async ({ path, depth, detected }) => {
    const { sail, state } = await start();
    const { useInstruments } = await import('../../onboard/signalk/useInstruments');
    const { emptySignalKSnapshot } = await import('../../onboard/signalk/instrumentSnapshot');
    sail(5, 30);
    for (let i = 0; i < 15; i++) {
      const readings = emptySignalKSnapshot();
      // Renewed every ten seconds, because a depth that is too old counts as unknown and then
      // can't rule a grounding out.
      const seenAt = { [`environment.depth.${path}`]: Date.now() };
      const environment = { ...readings.environment, depth };
      useInstruments.setState({ data: { ...readings, environment, seenAt, connected: true } });
      sail(0, 10);
    }
    expect(state().detected).toBe(detected);
  },
);

// No depth is reported here, so the suspicion is dropped only if `isNearLand` returns exactly
// false; that is why the land is read first.
test('a boat that is becalmed in the Bay of Biscay, too deep for her sounder, isn’t aground', async () => {
  const { sail, state } = await start();
  (await import('../../../common/land/readLand')).readLand();
  sail(5, 30, 45);
  sail(0, 600, 45);
  expect(state().detected).toBe(false);
});

test.each([-3_600_000, -30_000])(
  'setting the clock by %d ms doesn’t change how long the boat has stood still',
  async (ms) => {
    const { sail, state } = await start();
    sail(5, 30);
    await vi.advanceTimersByTimeAsync(0);
    sail(0, 130);
    vi.setSystemTime(Date.now() + ms);
    await vi.advanceTimersByTimeAsync(10_000);
    sail(0, 10);
    // Each check compares the clock with `stop.at` anew: if the stop weren't shifted too, an hour
    // back would make the duration negative and withdraw the suspicion.
    expect(state().detected).toBe(true);
    // 130 + 10 + 10 = 150 s, less the few since the last check. With the clock 30 s back, an
    // unshifted stop would give only about 120.
    expect(state().stationarySec).toBeGreaterThan(140);
    expect(state().stationarySec).toBeLessThan(155);
  },
);

test('an hour without positions doesn’t count as standing still', async () => {
  const { sail, state } = await start();
  sail(5, 30);
  sail(0.1, 20);
  // The checks go on without a current position and clear the stop, so the count starts again and
  // reaches only 20 s.
  vi.advanceTimersByTime(3_600_000);
  sail(0.1, 20);
  expect(state().detected).toBe(false);
});

test('a boat at anchor, or weighing the anchor, is not aground', async () => {
  const { sail, state, dropAnchor, weighAnchor } = await start();
  sail(5, 30);
  dropAnchor(48.6007, -2); // where she has stopped
  sail(0, 300);
  expect(state().detected).toBe(false);
  // Resets `hasMoved`, so the next 300 s of rest can't raise a suspicion.
  weighAnchor();
  sail(0, 300);
  expect(state().detected).toBe(false);
  sail(5, 30);
  sail(0, 130);
  expect(state().detected).toBe(true);
});

test('the grounding alarm waits until the man-overboard alarm is cancelled', async () => {
  const { sail, alarm } = await start();
  const { trigger, cancel } = await import('../mob/useManOverboard');
  sail(5, 30);
  trigger();
  sail(0, 300);
  expect(alarm()).toBe('mob');
  cancel();
  // Cancelling doesn't run a check itself; the alarm comes with the next one.
  expect(alarm()).toBeNull();
  sail(0, 10);
  expect(alarm()).toBe('aground');
});

test.each([
  { outcome: 'still suspected if the boat is at the same place', lat: 48.6, detected: true },
  { outcome: 'no longer suspected if the boat is elsewhere', lat: 48.7, detected: false },
])('after a restart a grounding is $outcome', async ({ lat, detected }) => {
  const { sail, close } = await start();
  sail(5, 30);
  sail(0, 130);
  close();
  const next = await start();
  // `sailed` starts at 0 again, so 48.6 is about 77 m from the stored stop, within the 200 m of
  // `isSamePlace`, while 48.7 is some 11 km away. Ten seconds are too few for a new suspicion.
  next.sail(0, 10, lat);
  expect(next.state().detected).toBe(detected);
});
