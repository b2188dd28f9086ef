/*
 * Runs the man-overboard store together with the program's own alarm, boat and undo stores, on a
 * fake clock and a stubbed local storage. A start loads a fresh copy of these modules over the
 * same storage, so a second start within a test is a restart if the first copy was closed, and
 * another window if it wasn't. The tests feed in positions, raise the alarm and move the clock,
 * because much of the work is done by a timer that ticks once a second.
 */
import { expect, test, vi } from 'vitest';
import { notifyOtherWindows, startEachTestAt, startProgram } from '../programForTests';

const storage = startEachTestAt('2026-06-13T23:41:07Z');

async function start() {
  const program = await startProgram();
  // Imported only after startProgram has reset the module registry. A static import would keep one
  // store for all tests, tied to another copy of useBoat than the one that boatAt writes to.
  const mob = await import('./useManOverboard');
  const close = mob.openManOverboard();
  return { ...program, ...mob, close, event: () => mob.useManOverboard.getState().event };
}

test('without a position the alarm sounds at once, and the first known position is marked later', async () => {
  const { trigger, silence, event, sounds, boatAt, cancel } = await start();
  trigger();
  expect(sounds()).toBe('mob');
  silence();
  vi.advanceTimersByTime(90_000);
  expect(event()).toMatchObject({ latitude: null, triggeredAt: '2026-06-13T23:41:07.000Z' });
  // Even 1200 m is better than no mark. The subscription to the boat's store takes the position at
  // once, without a tick, so markedAt is exactly 90 s after the alarm.
  boatAt(43, 7, 1200);
  expect(event()).toMatchObject({ latitude: 43, accuracyM: 1200, markedAt: '2026-06-13T23:42:37.000Z' });
  expect(sounds()).toBeNull();
  cancel();
  expect(storage().has('brivanta-mob')).toBe(false);
});

test.each([
  { event: 'the clock was set back', host: false, setMs: -3_600_000, upMs: 0, elapsed: 70 },
  { event: 'the clock jumped, which counts as sleep', host: false, setMs: 3_600_000, upMs: 0, elapsed: 3670 },
  { event: 'the clock was set forward', host: true, setMs: 3_600_000, upMs: 0, elapsed: 70 },
  { event: 'the computer slept', host: true, setMs: 3_600_000, upMs: 3_600_000, elapsed: 3670 },
])(
  'after $event, the time in the water is $elapsed s (with the desktop host: $host)',
  async ({ host, setMs, upMs, elapsed }) => {
    // The host's uptime counts sleep but not a setting of the clock: if the clock jumps an hour
    // and the uptime doesn't, the clock was set; if both jump, the computer slept. Without the
    // host a forward jump counts as time in the water.
    let sleptMs = 0;
    const app = { getUptimeMs: async () => 1e6 + performance.now() + sleptMs };
    if (host) vi.stubGlobal('desktopBridge', { isDesktop: true, app, keepAwake: async () => true });
    const { trigger, boatAt, event } = await start();
    const { searchFor } = await import('./mobEvent');
    boatAt(43, 7);
    trigger();
    await vi.advanceTimersByTimeAsync(60_000);
    vi.setSystemTime(Date.now() + setMs);
    sleptMs = upMs;
    await vi.advanceTimersByTimeAsync(10_000);
    const mark = event();
    // With the clock set back, Date.now is here 3530 s before the time of the alarm; clockSetMs
    // makes up for the 3600 s and leaves 60 + 10 = 70.
    expect(mark && searchFor(mark, null, null, null, Date.now()).elapsedSec).toBe(elapsed);
  },
);

test('setting the clock back while the program is closed doesn’t shorten the time in the water', async () => {
  const { trigger, boatAt, close } = await start();
  boatAt(43, 7);
  trigger();
  await vi.advanceTimersByTimeAsync(60_000);
  close();
  vi.setSystemTime(Date.now() - 3_600_000);
  const next = await start();
  await vi.advanceTimersByTimeAsync(10_000);
  const { searchFor } = await import('./mobEvent');
  const mark = next.event();
  // 60 s before closing plus 10 s after the restart: the hour has to be made up for, though no
  // copy was running when the clock was set.
  expect(mark && searchFor(mark, null, null, null, Date.now()).elapsedSec).toBe(70);
});

test('there is no bearing to the mark for a boat that is at the mark', async () => {
  const { trigger, event, boatAt } = await start();
  boatAt(43, 7);
  trigger();
  const { searchFor } = await import('./mobEvent');
  const mark = event();
  const from = (lat: number) => mark && searchFor(mark, { lat, lng: 7 }, null, null, Date.now()).bearingDeg;
  expect([from(43), from(42.9)]).toEqual([null, 0]);
});

test('a more accurate position replaces a rough mark, but not an accurate one', async () => {
  const { trigger, event, boatAt } = await start();
  boatAt(43.06, 7, 8000); // the rough position of a computer without GPS
  trigger();
  expect(event()?.latitude).toBe(43.06);
  vi.advanceTimersByTime(4000);
  boatAt(43, 7, 6);
  vi.advanceTimersByTime(1000);
  expect(event()).toMatchObject({ latitude: 43, accuracyM: 6 });
  // More accurate than 6 m, but measured 0.001° or about 111 m further on: moving an accurate mark
  // there would follow the boat away from the person.
  boatAt(43.001, 7, 3);
  vi.advanceTimersByTime(1000);
  expect(event()?.latitude).toBe(43);
});

test('a press within two seconds of the alarm or of the last press doesn’t hide the panel', async () => {
  const { pressMob, trigger, useManOverboard } = await start();
  const isOpen = () => useManOverboard.getState().isPanelOpen;
  trigger(); // by the watch timer
  vi.advanceTimersByTime(1500);
  pressMob();
  expect(isOpen()).toBe(true);
  const pressedAt = performance.now();
  vi.advanceTimersByTime(3000);
  // The press is dated to the moment of the last one, so the difference is 0 ms although 3 s have
  // passed. The store then keeps the time of handling, and the next press, 3 s after that, is no
  // repeat and hides the panel.
  pressMob(pressedAt); // handled late by a busy computer
  expect(isOpen()).toBe(true);
  vi.advanceTimersByTime(3000);
  pressMob();
  expect(isOpen()).toBe(false);
  pressMob();
  expect(isOpen()).toBe(true);
});

test('a position that reaches the page just after the press moves the new mark, and the next one doesn’t', async () => {
  const { trigger, event, boatAt } = await start();
  const { useSignalK } = await import('../../onboard/signalk/useSignalK');
  // Here catchUp delivers a position that was still on its way. Unless configured is set, the
  // alarm doesn't wait for it.
  useSignalK.setState({ configured: true, catchUp: async () => boatAt(43.0001, 7) });
  boatAt(43, 7);
  trigger();
  expect(event()?.latitude).toBe(43);
  await vi.advanceTimersByTimeAsync(0);
  expect(event()?.latitude).toBe(43.0001);
  // An event exists, so trigger only sounds the alarm again and returns before it would ask for
  // the newest position.
  trigger(); // the button is pressed again
  boatAt(43.1, 7);
  await vi.advanceTimersByTimeAsync(5000);
  expect(event()?.latitude).toBe(43.0001);
});

test('an old position isn’t used as the mark', async () => {
  const { trigger, event, boatAt } = await start();
  boatAt(43, 7);
  vi.advanceTimersByTime(31_000);
  trigger();
  expect(event()?.latitude).toBeNull();
});

test('when the alarm is raised again, and after a restart, it sounds and the mark stays; cancelling can be undone', async () => {
  const first = await start();
  first.boatAt(43, 7);
  first.trigger();
  first.silence();
  vi.advanceTimersByTime(60_000);
  first.boatAt(43.1, 7);
  // Both the boat's new position and this check-in are dropped, because the event already exists;
  // checkIn is therefore still null after the restart.
  first.trigger({ latitude: 42, longitude: 7, at: '2026-06-13T23:30:00Z' });
  expect(first.sounds()).toBe('mob');
  first.silence();
  first.close();

  const next = await start();
  expect(next.event()).toMatchObject({
    latitude: 43,
    triggeredAt: '2026-06-13T23:41:07.000Z',
    checkIn: null,
  });
  expect(next.sounds()).toBe('mob');
  next.cancel();
  expect(next.sounds()).toBeNull();
  next.undoLast();
  expect(next.event()?.latitude).toBe(43);
  expect(storage().has('brivanta-mob')).toBe(true);
});

test('cancelling can be undone even after a new mark was made', async () => {
  const { trigger, cancel, undoLast, event, boatAt } = await start();
  boatAt(43, 7);
  trigger();
  cancel();
  vi.advanceTimersByTime(5000);
  boatAt(43.001, 7);
  trigger();
  undoLast();
  expect(event()?.latitude).toBe(43);
  undoLast();
  expect(event()?.latitude).toBe(43.001);
});

test('the readable part of a damaged event is used, and an unreadable one is reported', async () => {
  // Valid JSON, so the fields are judged one by one: the bad time and category fall back, and the
  // position survives. It has to be in storage before start, which reads it.
  storage().set('brivanta-mob', '{"latitude":43,"longitude":7,"triggeredAt":"?","sarCategory":"whale"}');
  const damaged = await start();
  expect(damaged.event()).toMatchObject({ latitude: 43, triggeredAt: null, sarCategory: 'piwUnknown' }); // a person in the water
  storage().set('brivanta-mob', '{"latitude":43,');
  const lost = await start();
  expect(lost.event()).toBeNull();
  expect(lost.problems()).toContain('brivanta-mob');
});

test('a mark made in a demonstration isn’t stored, and ends with the demonstration', async () => {
  const { demonstrate, boatAt, trigger, event, sounds } = await start();
  demonstrate(true);
  boatAt(43, 7);
  trigger();
  // Longer than the 10 s between two storings, so the repeated storing is covered as well as the
  // one at the alarm.
  vi.advanceTimersByTime(20_000);
  expect([sounds(), storage().has('brivanta-mob')]).toEqual(['mob', false]);
  demonstrate(false);
  expect([event(), sounds()]).toEqual([null, null]);
});

test('a second window shows and sounds the same alarm, and can cancel it for both', async () => {
  const first = await start();
  const second = await start();
  first.boatAt(43, 7);
  first.trigger();
  // The event reaches both copies. The first finds its own triggeredAt in storage and keeps its
  // alarm; the second adopts the mark, though its own boat store has no position.
  notifyOtherWindows('brivanta-mob');
  expect([second.event()?.latitude, second.sounds()]).toEqual([43, 'mob']);
  // No storage event is sent for this cancelling, so the first copy has to find out by itself when
  // it is next due to store, because the key it had stored is gone.
  second.cancel();
  vi.advanceTimersByTime(20_000); // the first window was suspended and missed the cancelling: it must not store its mark again
  expect([first.event(), first.sounds(), storage().has('brivanta-mob')]).toEqual([null, null, false]);
});

test('without satellites the mark is by dead reckoning, and the next fix corrects it', async () => {
  const { trigger, event, boatAt } = await start();
  const { useReckoning } = await import('../../core/session/useReckoning');
  const { useAlarms } = await import('../../core/alarm/alarms');
  const lostAt = Date.now();
  vi.advanceTimersByTime(60 * 60_000);
  const reckon = (lat: number) =>
    useReckoning.setState({
      reckoned: {
        lat,
        lng: 7,
        at: Date.now(),
        steeredAt: Date.now(),
        speedKn: 6,
        blindNm: 0,
        fix: { lat: 42.9, lng: 7, at: lostAt },
      },
    });
  reckon(43);
  trigger();
  expect(event()).toMatchObject({
    latitude: 43,
    fixAt: '2026-06-13T23:41:07.000Z',
    accuracyM: expect.closeTo(0.65 * 1852, 0), // the error of dead reckoning grows to 0.65 miles in an hour
  });
  expect(useAlarms.getState().raised[0]?.alarm.notification?.body).toEqual([
    expect.stringMatching(/^Position marked/),
    expect.stringMatching(/^Position marquée/),
  ]);
  vi.advanceTimersByTime(60_000);
  reckon(43.002);
  // This tick remembers the reckoned position 43.002. The fix is then compared with it: 43.012 −
  // 43.002 = 0.01° of error, which is added to the mark at 43.
  vi.advanceTimersByTime(1000);
  boatAt(43.012, 7.01);
  expect(event()).toMatchObject({
    latitude: expect.closeTo(43.01, 6), // the fix, without the 0.002° sailed since the mark
    longitude: expect.closeTo(7.01, 6),
    fixAt: null,
  });
  expect(event()?.accuracyM).toBeLessThan(120);
});

test('without satellites, log and compass the chart tells the mark’s whole error, and the next fix moves it to where the boat was', async () => {
  const { trigger, event, boatAt } = await start();
  const { useReckoning } = await import('../../core/session/useReckoning');
  const { updateReckoning } = await import('../../course/reckoning/deadReckoning');
  const { searchFor } = await import('./mobEvent');
  const { useManOverboard } = await import('./useManOverboard');
  const fix = { lat: 43, lng: 7, at: Date.now() };
  useReckoning.setState({ reckoned: updateReckoning(null, fix, null, fix.at) });
  const sailMinutes = (minutes: number) => {
    for (let i = 0; i < minutes; i++) {
      vi.advanceTimersByTime(60_000);
      const { reckoned } = useReckoning.getState();
      useReckoning.setState({ reckoned: updateReckoning(reckoned, null, null, Date.now()) });
      boatAt(43.05, 7.1, 4000); // guessed by the network
    }
  };
  sailMinutes(15);
  trigger();
  sailMinutes(5);
  vi.advanceTimersByTime(1000);
  const mark = event();
  const search = mark && searchFor(mark, useManOverboard.getState().reckonedPosition, null, null, Date.now());
  expect(search?.markErrorM).toBeCloseTo(2.7 * 1852, 0); // 15 minutes at up to 10 knots, and 0.2 miles
  // Boat and mark share the error from before the alarm, so only the 5 minutes since then count:
  // at up to 10 knots, 0.83 miles.
  expect(search?.drift?.uncertaintyM).toBeLessThan(0.9 * 1852);
  // Two minutes of latitude are 2 miles, sailed in 20 minutes. The alarm came after 15 of these,
  // so the mark goes to 15/20 of the way, 1.5 miles south of the last fix.
  boatAt(43 - 2 / 60, 7); // she has made good 6 knots
  vi.advanceTimersByTime(1000);
  expect(event()).toMatchObject({ latitude: expect.closeTo(43 - 1.5 / 60, 4), longitude: 7, fixAt: null });
});

test('after eight hours without satellites there is a mark; the way back counts only the error since the alarm', async () => {
  const { trigger, event } = await start();
  const { useReckoning } = await import('../../core/session/useReckoning');
  const { boatPlace } = await import('./boatPlace');
  const { searchFor, sharedErrorOf } = await import('./mobEvent');
  const fix = { lat: 42.9, lng: 7, at: Date.now() };
  const reckon = (lat: number, blindNm: number) => {
    const now = Date.now();
    const reckoned = { lat, lng: 7, at: now, steeredAt: now, speedKn: 6, blindNm, fix };
    useReckoning.setState({ reckoned });
    // With no receiver position the place comes from dead reckoning, less the error that it shares
    // with the mark once there is one.
    return boatPlace({ newest: null }, reckoned, now, sharedErrorOf(event()));
  };
  vi.advanceTimersByTime(8 * 3_600_000);
  reckon(43, 24); // a stream of up to 3 kts
  trigger();
  vi.advanceTimersByTime(10 * 60_000);
  const boat = reckon(43.01, 24.5);
  const mark = event();
  // Of the 28.85 miles, 24 are the possible stream, 3 knots for 8 hours; the rest is the error of
  // the dead reckoning itself.
  expect(mark).toMatchObject({ latitude: 43, accuracyM: expect.closeTo(28.85 * 1852, 0) });
  expect(boat?.accuracyM).toBeCloseTo(0.6 * 1852, 0);
  expect(mark && searchFor(mark, boat, null, null, Date.now()).drift?.uncertaintyM).toBeCloseTo(
    0.6 * 1852,
    0,
  );
});

test('the notification says whether a position was marked', async () => {
  const notificationTexts: string[] = [];
  const Notification = Object.assign(
    function show(_title: string, { body }: { body: string }) {
      notificationTexts.push(body);
    },
    { permission: 'granted' },
  );
  vi.stubGlobal('Notification', Notification);
  const { trigger, boatAt } = await start();
  trigger();
  expect(notificationTexts).toEqual([expect.stringMatching(/^No position yet/)]);
  boatAt(43, 7);
  // The alarm was already announced without a mark, so finding one sends another notification.
  vi.advanceTimersByTime(1000);
  expect(notificationTexts.at(-1)).toMatch(/^Position marked/);
});
