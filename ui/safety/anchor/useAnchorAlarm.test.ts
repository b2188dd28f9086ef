/*
 * Runs the anchor watch as a whole on a fake clock: a test reports positions, lets time pass and
 * reads which alarm sounds. A restart is played by closing the watch and calling `start` again, so
 * that only what was stored carries over. Two tables check the pure calculations of chain reach
 * and typed radius without starting the program.
 */
import { expect, test, vi } from 'vitest';
import { degToRad } from '../../../common/angles';
import { startEachTestAt, startProgram } from '../programForTests';
import { anchorWatchState, horizontalFromSlantDistance, typedRadius } from './anchorWatch';

const storage = startEachTestAt('2026-06-13T23:41:07Z');

/**
 * The alarm's module is imported here and not at the top, because its store reads the stored
 * anchor as soon as the module is evaluated.
 */
async function start() {
  const program = await startProgram();
  const anchor = await import('./useAnchorAlarm');
  const close = anchor.openAnchorAlarm();
  return { ...program, ...anchor, close, state: anchor.useAnchorAlarm.getState };
}

const METRE = 1 / 111_195; // of latitude, in degrees

// In the first row the bottom is 7 - 2 = 5 m down at low water, and √(40² - 5²) = 39.6863. In the
// last, 1 - 4 is raised to 0, so the whole chain counts.
test.each([
  [40, 7, 2, 39.6863],
  [30, 10, 0, 28.2843],
  [5, 8, 2, 5], // too short to reach the bottom
  [40, 1, 4, 40], // dry at low water
])(
  '%d m of chain in %d m of water with a tide of %d m let the boat swing %d m',
  (chain, depth, tidal, metres) =>
    expect(horizontalFromSlantDistance(chain, depth, tidal)).toBeCloseTo(metres, 4),
);

test('nothing rings while the wind goes round, and a dragging anchor rings within a minute', async () => {
  const { dropAnchor, boatAt, sounds } = await start();
  // Degrees of longitude shrink with the cosine of the latitude, so the eastward part is divided
  // by it to stay in metres.
  const lieAt = (metres: number, bearing: number) => {
    const east = (metres * Math.sin(degToRad(bearing)) * METRE) / Math.cos(degToRad(43));
    boatAt(43 + metres * Math.cos(degToRad(bearing)) * METRE, 7 + east);
    vi.advanceTimersByTime(1000);
  };
  lieAt(12, 0); // the antenna of a 12 m boat, while her bow is over the anchor at 43° N
  // The chain replaces the radius of 30 m: 39.69 + 2 × 12 + 10 = 73.69 m.
  dropAnchor(43 + 12 * METRE, 7, 30, 40, 7, 2);
  const atLowWater = Math.sqrt(40 ** 2 - 5 ** 2) + 12;
  // The mark is 12 m north of the real anchor, so the boat is farthest from it at bearing 180:
  // 51.69 + 12 = 63.69 m, still 10 m inside the circle.
  for (let wind = 0; wind <= 360; wind++) {
    lieAt(atLowWater, wind);
    expect(sounds()).toBeNull();
  }
  // Northward the mark's offset is subtracted: the distance is 39.69 m plus one per second, at
  // most 68.69 m in this loop. The circle is left about second 34, and the alarm follows ten
  // seconds later.
  for (let second = 0; second < 30; second++) lieAt(atLowWater + second, 0); // at 2 kts, with the anchor 12 m off its mark
  expect(sounds()).toBeNull();
  for (let second = 30; second < 60; second++) lieAt(atLowWater + second, 0);
  expect(sounds()).toBe('anchor-drags');
});

// An empty text parses to NaN and '0' to 0; both are falsy, so they give the default before the
// bounds apply. 12.7 is cut to 12, not rounded to a step of 5.
test.each([
  ['', 30], // the default
  ['0', 30],
  ['3', 5], // the smallest
  [900, 500], // the largest
  [12.7, 12],
])('typing the radius %j sets %d m', (typed, metres) => expect(typedRadius(typed)).toBe(metres));

test('each time the boat stays outside the circle the alarm sounds, also after a restart', async () => {
  const { dropAnchor, silence, boatAt, sounds, state, close } = await start();
  const lieAt = (metres: number) => {
    for (let second = 0; second < 10; second++) {
      boatAt(43 + metres * METRE, 7);
      vi.advanceTimersByTime(1000);
    }
    // This report comes a full 10 s after the first one. Without it the reports would span only 9
    // s, too short to confirm a drag.
    boatAt(43 + metres * METRE, 7);
  };
  boatAt(43, 7);
  dropAnchor(43, 7, 30);
  lieAt(29);
  expect(sounds()).toBeNull();
  lieAt(31);
  expect(sounds()).toBe('anchor-drags');
  silence();
  lieAt(35);
  expect([sounds(), state().isDragging]).toEqual([null, true]);
  // Back inside, `outsideSince` is cleared and the drag alarm ends, so the next excursion sounds
  // despite the earlier silencing.
  lieAt(0);
  lieAt(31);
  expect(sounds()).toBe('anchor-drags');
  expect(state().maxDistance).toBeCloseTo(35, 1);
  close();

  // Closing ends the sounding alarm but leaves the stored swing, from which the next start resumes
  // it before any position arrives.
  const next = await start();
  expect(next.sounds()).toBe('anchor-drags');
  next.setRadius(50);
  next.boatAt(43 + 31 * METRE, 7);
  expect(next.sounds()).toBeNull();
});

test.each([
  {
    rule: 'a receiver error of 60 m for a second gives no alarm',
    // The reading at second 61 is inside again, which resets the time outside.
    metresAt: (second: number) => (second === 60 ? 60 : 12),
    alarmAt: null,
  },
  {
    rule: 'an anchor that drags at 1 kn gives the alarm after 69 seconds',
    metresAt: (second: number) => second * 0.514,
    alarmAt: 69, // 59 s to the edge of the circle, and ten beyond it
  },
])('$rule', async ({ metresAt, alarmAt }) => {
  const { dropAnchor, boatAt, sounds } = await start();
  boatAt(43, 7);
  dropAnchor(43, 7, 30);
  let firstAlarmAt: number | null = null;
  for (let second = 0; second < 120; second++) {
    boatAt(43 + metresAt(second) * METRE, 7);
    // Read before the clock moves on, so `second` is the time of the report just made.
    if (sounds()) firstAlarmAt ??= second;
    vi.advanceTimersByTime(1000);
  }
  expect(firstAlarmAt).toBe(alarmAt);
});

test('the alarm sounds after a minute without an accurate position', async () => {
  const { dropAnchor, boatAt, sounds, state } = await start();
  boatAt(43, 7);
  dropAnchor(43, 7);
  for (let i = 0; i < 59; i++) {
    vi.advanceTimersByTime(1000);
    boatAt(43, 7, 1500); // as inaccurate as on a computer without a GPS receiver
  }
  expect([sounds(), state().isLost]).toEqual([null, false]);
  // Checks run every two seconds, so three seconds more are sure to include one after the full
  // minute.
  vi.advanceTimersByTime(3000);
  expect(sounds()).toBe('anchor-blind');
  boatAt(43, 7);
  expect(sounds()).toBeNull();
});

/** The position of the boat, in metres north of 43° N, from a GPS receiver or from her own AIS transponder. */
const reportFrom = (sentence: 'RMC' | 'VDO', metres = 0) => ({
  $source: sentence,
  source: { sentence },
  values: [{ path: 'navigation.position', value: { latitude: 43 + metres * METRE, longitude: 7 } }],
});

// `reports` gives the reports for each second, with false where a receiver is silent; `alarm` is
// the first alarm and its second.
test.each<{
  receivers: string;
  reports: (second: number) => (false | ReturnType<typeof reportFrom>)[];
  alarm: [id: string, second: number] | null;
}>([
  { receivers: 'a transponder alone', reports: (s) => [s % 180 === 0 && reportFrom('VDO')], alarm: null },
  {
    receivers: 'one that falls silent',
    reports: (s) => [s === 0 && reportFrom('VDO')],
    alarm: ['anchor-blind', 392],
  },
  {
    receivers: 'one on a boat that drags',
    // At second 180 the boat is 45 m off. A receiver this rare gets no ten-second delay, so its
    // first report outside the circle sounds the alarm.
    reports: (s) => [s % 180 === 0 && reportFrom('VDO', s / 4)],
    alarm: ['anchor-drags', 180],
  },
  {
    receivers: 'a GPS receiver that falls silent beside a transponder',
    // The transponder's report at second 180 doesn't make up for the silent GPS receiver, though
    // alone it would suffice.
    reports: (s) => [s % 180 === 0 && reportFrom('VDO'), s < 200 && reportFrom('RMC')],
    alarm: ['anchor-blind', 256],
  },
])('at anchor with $receivers the alarm is $alarm', async ({ reports, alarm }) => {
  const { sounds, dropAnchor } = await start();
  const [{ openBoat }, { useInstruments }, { applySignalKDelta }, { emptySignalKSnapshot }] =
    await Promise.all([
      import('../../onboard/ship/openBoat'),
      import('../../onboard/signalk/useInstruments'),
      import('../../onboard/signalk/applySignalKDelta'),
      import('../../onboard/signalk/instrumentSnapshot'),
    ]);
  // An empty navigator offers no geolocation, which leaves the instruments as the source of
  // positions.
  vi.stubGlobal('navigator', {});
  openBoat();
  let readings = emptySignalKSnapshot();
  let first: typeof alarm = null;
  dropAnchor(43, 7);
  for (let second = 0; second < 600; second++) {
    readings = applySignalKDelta(readings, { updates: reports(second).filter((report) => report !== false) });
    useInstruments.setState({ data: { ...readings, connected: true } });
    const id = sounds();
    if (id) first ??= [id, second];
    vi.advanceTimersByTime(1000);
  }
  expect(first).toEqual(alarm);
});

test('a restart neither resets the minute without a position nor stops a sounding alarm', async () => {
  const first = await start();
  first.boatAt(43, 7);
  first.dropAnchor(43, 7);
  vi.advanceTimersByTime(50_000);
  first.close();
  const second = await start();
  expect([second.sounds(), anchorWatchState(second.state())]).toEqual([null, 'unseen']);
  // The 50 s before the restart were stored with each check, so 14 more pass the minute.
  vi.advanceTimersByTime(14_000);
  expect(second.sounds()).toBe('anchor-blind');
  second.close();
  const third = await start();
  expect([third.sounds(), anchorWatchState(third.state())]).toEqual(['anchor-blind', 'lost']);
  // Because the other alarm is sounding, `outsideSince` is set ten seconds back and this single
  // report confirms the drag.
  third.boatAt(43 + 31 * METRE, 7);
  third.close();
  const fourth = await start();
  expect([fourth.sounds(), fourth.state().currentDistance]).toEqual(['anchor-drags', expect.closeTo(31, 1)]);
  fourth.boatAt(43, 7);
  expect([fourth.sounds(), anchorWatchState(fourth.state())]).toEqual([null, 'holds']);
});

test.each([3_600_000, -3_600_000])(
  'setting the clock by %d ms neither delays nor hastens the alarm for a missing position',
  async (ms) => {
    const { dropAnchor, boatAt, sounds } = await start();
    boatAt(43, 7);
    dropAnchor(43, 7);
    // Time without a position is summed from the monotonic clock, which setting the system time
    // leaves alone.
    vi.setSystemTime(Date.now() + ms);
    vi.advanceTimersByTime(50_000);
    expect(sounds()).toBeNull();
    vi.advanceTimersByTime(14_000);
    expect(sounds()).toBe('anchor-blind');
  },
);

test('a night in which the computer slept or the program was closed is reported', async () => {
  const { dropAnchor, boatAt, problems, close } = await start();
  boatAt(43, 7);
  dropAnchor(43, 7);
  vi.advanceTimersByTime(60_000);
  expect(problems()).toEqual([]);
  vi.setSystemTime(Date.now() + 8 * 3_600_000); // the computer slept
  // Lets the next regular check run; it compares its wall-clock time with that of the check before
  // the jump.
  vi.advanceTimersByTime(2000);
  expect(problems()).toEqual(['anchor-not-watched']);
  close();
  vi.setSystemTime(Date.now() + 8 * 3_600_000); // the program was closed
  expect((await start()).problems()).toEqual(['anchor-not-watched']);
});

test('weighing the anchor can be undone; a stored anchor without a longitude is reported', async () => {
  const { dropAnchor, weighAnchor, undoLast, boatAt, state } = await start();
  boatAt(43, 7);
  dropAnchor(43, 7, 30, -40, 5); // a negative chain length is ignored
  expect(state().anchor?.radius).toBe(30);
  weighAnchor();
  expect(storage().has('brivanta-anchor-alarm')).toBe(false);
  undoLast();
  expect(state().anchor).toMatchObject({ latitude: 43, radius: 30 });

  // The longitude has no default, so the whole record is rejected; a bad chain length would merely
  // be dropped.
  storage().set('brivanta-anchor-alarm', '{"latitude":43,"radius":30}');
  const next = await start();
  expect([next.state().anchor, next.problems()]).toEqual([
    null,
    expect.arrayContaining(['brivanta-anchor-alarm']),
  ]);
});
