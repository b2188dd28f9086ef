/*
 * Plays position receivers that go on sending an old place, second by second, and checks which
 * alarm sounds at the far end. `start` brings up the program and returns `report`, which passes
 * one second of readings through the Signal K delta into the stores and moves the fake clock on.
 * `startWatch` adds the reckoning and the collision watch. Some tests must ring, others must stay
 * silent because the boat really lies still or a receiver merely holds its place. A restart closes
 * everything and starts again with the receivers saved by the last report.
 */
import { expect, test, vi } from 'vitest';
import { applySignalKDelta } from '../../onboard/signalk/applySignalKDelta';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { startEachTestAt, startProgram } from '../../safety/programForTests';

// On a sea without land, whose loading takes seconds.
vi.mock('../../geo/land/loadLand', () => ({ ensureLandLoaded: () => new Promise(() => {}) }));

startEachTestAt('2026-06-13T23:41:07Z');

const METRE = 1 / 111_195; // of latitude, in degrees
const KN = 1 / 1.944; // in metres a second

/**
 * Starts the whole way from the receivers to the alarms. `report` gives the metres north of 43° N and the knots, by the receiver, and
 * the speed by the log.
 */
async function start() {
  const program = await startProgram();
  vi.stubGlobal('navigator', {});
  const [
    { useInstruments },
    { useSignalK },
    { openBoat },
    { receiversBeforeStart, saveReceivers },
    { useAisVessels },
  ] = await Promise.all([
    import('../../onboard/signalk/useInstruments'),
    import('../../onboard/signalk/useSignalK'),
    import('../../onboard/ship/openBoat'),
    import('../../onboard/signalk/savedReceivers'),
    import('../ais/useAisVessels'),
  ]);
  useSignalK.setState({ configured: true, status: 'connected' });
  // The snapshot starts empty except for the receivers that `report` saved, which is how knowledge
  // of a hung receiver can outlast a restart.
  let readings = emptySignalKSnapshot(receiversBeforeStart());
  const closeBoat = openBoat();
  // One call stands for one second, so loops that call it once per pass count real time. A
  // receiver left out of the record sends nothing in that second.
  const report = (
    receivers: Record<string, [metres: number, knots: number]>,
    logKn: number | null = null,
  ) => {
    // Every receiver sends the same log speed. `logKn && …` keeps null as null, so a missing log
    // isn't turned into a speed of 0.
    const updates = Object.entries(receivers).map(([$source, [metres, knots]]) => ({
      $source,
      values: [
        { path: 'navigation.position', value: { latitude: 43 + metres * METRE, longitude: 7 } },
        { path: 'navigation.speedOverGround', value: knots * KN },
        { path: 'navigation.courseOverGroundTrue', value: 0 },
        { path: 'navigation.headingTrue', value: 0 },
        { path: 'navigation.speedThroughWater', value: logKn && logKn * KN },
      ],
    }));
    readings = applySignalKDelta(readings, { updates });
    saveReceivers(readings.receivers);
    useAisVessels.setState({ heardAt: Date.now() });
    useInstruments.setState({ data: { ...readings, connected: true } });
    // The clock moves only after the stores are filled, so timers that fall due see the new
    // readings before a test asks for the sound.
    vi.advanceTimersByTime(1000);
  };
  return { ...program, report, closeBoat };
}

/** Starts the program with the collision watch on. */
async function startWatch() {
  const { report, sounds, closeBoat } = await start();
  const { setOverlay } = await import('../../core/session/overlays');
  const { positionNow, useBoat } = await import('../../core/session/useBoat');
  const { useReckoning } = await import('../../core/session/useReckoning');
  const { openReckoning } = await import('../../course/reckoning/openReckoning');
  const { openCollisionWatch } = await import('./collisionWatch');
  setOverlay('showCPATCPA', true);
  const cleanUps = [closeBoat, openReckoning(), openCollisionWatch()];
  return {
    report,
    sounds,
    hasPosition: () => positionNow(useBoat.getState(), Date.now()) !== null,
    // With nothing reckoned, this gives about -4.8 million metres, so a comparison with the true
    // distance fails instead of passing by chance.
    reckonedM: () => ((useReckoning.getState().reckoned?.lat ?? 0) - 43) / METRE,
    close() {
      for (const cleanUp of cleanUps) cleanUp();
    },
  };
}

test.each([
  { hungKn: 6, logKn: null },
  { hungKn: 0, logKn: 6 },
])(
  'a receiver that hangs under way with $hungKn knots wakes the crew within two minutes, and the boat is reckoned on, also after a set clock and a restart',
  async ({ hungKn, logKn }) => {
    let program = await startWatch();
    let second = 0;
    // `second` runs on across calls and restarts. After `hungAt` the position stays frozen while
    // the boat sails on: hung at 300, the receiver repeats 926 m for good. By default it never
    // hangs.
    const sail = (seconds: number, hungAt = Number.POSITIVE_INFINITY) => {
      for (const end = second + seconds; second < end; second++) {
        const isHung = second > hungAt;
        program.report({ gps: [Math.min(second, hungAt) * 6 * KN, isHung ? hungKn : 6] }, logKn);
      }
    };
    // Compares with the true distance, not the reported one. At second 380 the boat is at 1173 m
    // and the receiver still says 926 m, far outside the 20 m allowed.
    const expectReckoned = () => expect(Math.abs(program.reckonedM() - second * 6 * KN)).toBeLessThan(20);
    sail(300);
    expect(program.sounds()).toBeNull();
    sail(80, 300);
    expectReckoned();
    sail(40, 300);
    expect(program.sounds()).toBe('collision-blind');
    if (logKn === null) return; // without a log, only the distance that she may have sailed is known
    // Only the clock jumps back; `second` and the true distance don't. The alarm must go on and
    // the reckoning must not lose or repeat any way.
    vi.setSystemTime(Date.now() - 200_000);
    for (let minute = 0; minute < 5; minute++) {
      sail(60, 300);
      expect(program.sounds()).toBe('collision-blind');
    }
    expectReckoned();
    program.close();
    // `sail` and `expectReckoned` read the variable `program` at each call, so they now work on
    // the new one. The receiver has been hung since before this start.
    program = await startWatch();
    for (let minute = 0; minute < 3; minute++) {
      sail(60, 300);
      expect(program.sounds()).toBe('collision-blind');
      expectReckoned();
    }
  },
);

/** The speed over ground and through the water, by the second. */
type Speeds = (second: number) => [overGroundKn: number, logKn: number];
/**
 * Constant until second 300, then falling evenly to 0 within `seconds`. For 3 knots and 30
 * seconds, second 315 gives 3 × (1 - 15/30) = 1.5.
 */
const slowing = (fromKn: number, second: number, seconds: number) =>
  Math.max(0, fromKn * Math.min(1, 1 - (second - 300) / seconds));

// The receiver holds its position below 2.3 knots.
test.each<{ boat: string; speeds: Speeds }>([
  { boat: 'lies in a stream that rises to 5 knots', speeds: (second) => [0, second / 180] },
  {
    boat: 'picks up a mooring against the stream',
    // The log keeps showing the stream after the boat has stopped: 3 and 6 knots at first, 1.5 and
    // 4.5 at second 315, 0 and 3 from second 330.
    speeds: (second) => [slowing(3, second, 30), slowing(3, second, 30) + 3],
  },
  {
    boat: 'is carried by the stream until her anchor holds',
    // The log rises as the speed over ground falls: 4 and 0 knots before, 2 and 2 at second 305, 0
    // and 4 once the anchor holds.
    speeds: (second) => [slowing(4, second, 10), 4 - slowing(4, second, 10)],
  },
  {
    boat: 'drops her anchor with way on in a stream',
    speeds: (second) => [slowing(4, second, 6), slowing(4, second, 6) + 1.5],
  },
  { boat: 'sails into a calm', speeds: (second) => [slowing(5, second, 60), slowing(5, second, 60) + 0.3] },
])('a boat that $boat keeps her position, also after a restart, and nothing rings', async ({ speeds }) => {
  let program = await startWatch();
  let [metres, heldM] = [0, 0];
  for (let second = 0; second < 900; second++) {
    // By now every boat that slows down has stopped, so the new program sees nothing but a
    // motionless position and the log.
    if (second === 600) {
      program.close();
      program = await startWatch();
    }
    const [overGroundKn, logKn] = speeds(second);
    metres += overGroundKn * KN;
    // `metres` is the true way, `heldM` what the receiver admits. Sailing into the calm, the boat
    // still makes 2.25 knots at second 333, but the reported place stands still and the speed
    // reads 0.
    if (overGroundKn >= 2.3) heldM = metres;
    program.report({ gps: [heldM, overGroundKn < 2.3 ? 0 : overGroundKn] }, logKn);
    // The second is part of the comparison so that a failure shows when it happened.
    expect([second, program.sounds(), program.hasPosition()]).toEqual([second, null, true]);
  }
});

test.each([1, 180])(
  'at anchor, a receiver that holds its position sounds no alarm beside one that is 60 m wrong and reports every %i s',
  async (everyS) => {
    const { report, sounds } = await start();
    const { dropAnchor, openAnchorAlarm } = await import('../../safety/anchor/useAnchorAlarm');
    report({ gps: [0, 0] });
    openAnchorAlarm();
    dropAnchor(43, 7, 70);
    for (let second = 0; second < 900; second++) {
      const peakKn = second % 40 === 0 ? 1.2 : 0.2;
      // Spreading `false` adds nothing, so the plotter is silent between its reports. With 180 it
      // speaks only five times in the 900 seconds, each time 56 to 64 m north of the anchor.
      report({
        gps: [0, peakKn],
        ...(second % everyS === 0 && { plotter: [60 + 4 * Math.sin(second), 0.1] }),
      });
      expect([second, sounds()]).toEqual([second, null]);
    }
  },
);

test('while one of two receivers hangs at the place of the anchor, the alarm rings for a boat that drags, also after a restart', async () => {
  const startNight = async () => {
    const program = await start();
    const anchor = await import('../../safety/anchor/useAnchorAlarm');
    const closeAnchor = anchor.openAnchorAlarm();
    return { ...program, ...anchor, closeAnchor };
  };
  const { dropAnchor, useAnchorAlarm, ...night } = await startNight();
  // These four are replaced at each restart, unlike `dropAnchor` and `useAnchorAlarm`, which are
  // used with the first program only.
  let { report, sounds, closeBoat, closeAnchor } = night;
  report({ gps: [0, 0], plotter: [0, 0] });
  dropAnchor(43, 7, 50);
  const swingM = (second: number) => 20 * Math.sin(second / 50);
  for (let second = 0; second < 600; second++) report({ plotter: [swingM(second), 0.3], gps: [3, 0] });
  for (let second = 0; second < 120; second++) report({ gps: [3, 0] }); // the plotter is off, and the boat lies still
  expect(sounds()).toBeNull();
  // The plotter moves off by half a metre a second and reaches 150 m at second 300. The distance
  // must follow it, not the receiver that still reports 3 m.
  for (let second = 0; second <= 300; second++) report({ plotter: [second / 2, 1], gps: [3, 0] });
  expect([sounds(), Math.round(useAnchorAlarm.getState().currentDistance ?? 0)]).toEqual([
    'anchor-drags',
    150,
  ]);
  // The second round uses names that no earlier report contained, so nothing saved about the first
  // pair applies to them.
  for (const [hung, working] of [
    ['gps', 'plotter'],
    ['gps2', 'plotter2'],
  ] as const) {
    closeAnchor();
    closeBoat();
    ({ report, sounds, closeBoat, closeAnchor } = await startNight());
    for (let second = 0; second < 90; second++) {
      // For the first six seconds only the hung receiver reports, 3 m from the anchor. The alarm
      // must ring from second 0 all the same.
      report({ ...(second > 5 && { [working]: [150 + second / 2, 1] }), [hung]: [3, 0] });
      expect([second, sounds()]).toEqual([second, 'anchor-drags']);
    }
  }
  for (let second = 0; second < 90; second++) report({ gps2: [3, 0] }); // the working one has failed, too
  expect(sounds()).toBe('anchor-drags');
});
