/*
 * Runs the watch timer together with the man-overboard alarm on a simulated clock, from arming to
 * the alarm and through reloads, restored backups, sleep, clock changes and a second window. Each
 * test calls start, which loads the program on the storage that is there; calling it again after
 * close plays a reload. pass lets time go by with the timers running, whereas vi.setSystemTime
 * moves only the clock. A jump of the clock without timers thus stands for sleep or for a clock
 * that was set.
 */
import { expect, test, vi } from 'vitest';
import { notifyOtherWindows, startEachTestAt, startProgram } from '../programForTests';

const storage = startEachTestAt('2026-06-13T23:00:00Z');

/**
 * The modules are imported only after startProgram, and opened at once, man overboard first. close
 * runs what the two open functions returned, without touching the storage, so that the next start
 * finds what this one left.
 */
async function start() {
  const program = await startProgram();
  const mob = await import('../mob/useManOverboard');
  const watch = await import('./useWatchkeeping');
  const cleanUps = [mob.openManOverboard(), watch.openWatchkeeping()];
  return {
    ...program,
    ...watch,
    cancelMob: mob.cancel,
    // Reads the store anew at each call; a value taken once would not show later changes.
    overboard: () => mob.useManOverboard.getState().event,
    phase: () => watch.useWatchkeeping.getState().phase,
    close: () => {
      for (const cleanUp of cleanUps) cleanUp();
    },
  };
}

const pass = (seconds: number) => vi.advanceTimersByTime(1000 * seconds);

// By default a check-in is due after ten minutes. Then come 30 seconds of soft beeps and 60 of the loud alarm.
test('a missed check-in beeps, then sounds the alarm, then gives one man-overboard alarm with the last check-in', async () => {
  const { arm, boatAt, phase, sounds, overboard, tap, cancelMob } = await start();
  boatAt(43, 7);
  arm();
  // The limits are tested from both sides: at 599 seconds nothing sounds, at 600 the soft beep
  // begins, at 630 the loud alarm, and at 690 man overboard is raised.
  pass(599);
  expect([phase(), sounds()]).toEqual(['armed', null]);
  pass(1);
  expect([phase(), sounds()]).toEqual(['prealarm', 'watch-due']);
  pass(30);
  expect([phase(), sounds()]).toEqual(['alarm', 'watch-missed']);
  pass(58);
  // The boat moves at 688 seconds, just before the alarm, so the mark at 43.1 can be told from the
  // check-in at 43.
  boatAt(43.1, 7);
  expect(overboard()).toBeNull();
  pass(2);
  expect([phase(), sounds()]).toEqual(['triggered', 'mob']);
  expect(overboard()).toMatchObject({
    latitude: 43.1,
    checkIn: { latitude: 43, at: '2026-06-13T23:00:00.000Z' },
  });
  cancelMob();
  // An hour after cancelling, the timer is still in its last phase and has raised no second event.
  // Only a check-in starts it again.
  pass(3600);
  expect([phase(), overboard()]).toEqual(['triggered', null]);
  tap();
  expect(phase()).toBe('armed');
});

test('when the man-overboard alarm of the watch timer is cancelled, the timer reports that it has stopped', async () => {
  const { arm, cancelMob, phase } = await start();
  const { useAlarms } = await import('../../core/alarm/alarms');
  const raised = () => useAlarms.getState().raised.map(({ alarm }) => alarm.id);
  arm();
  // The man-overboard alarm comes at 600 + 30 + 60 = 690 seconds, so after 700 it is the only one
  // raised.
  pass(700);
  expect(raised()).toEqual(['mob']);
  cancelMob();
  pass(1);
  expect(raised()).toEqual(['watch-stopped']);
  arm();
  expect([phase(), raised()]).toEqual(['armed', []]);
});

test('with the man-overboard alarm switched off, the loud alarm continues until a check-in', async () => {
  const { arm, tap, updateSettings, phase, sounds } = await start();
  arm();
  // Changed after arming, so the setting has to take effect on a watch that is already running.
  updateSettings({ autoMobOnTimeout: false });
  pass(3600);
  expect([phase(), sounds()]).toEqual(['alarm', 'watch-missed']);
  tap();
  expect([phase(), sounds()]).toEqual(['armed', null]);
});

test('a check-in that fell due while the program was closed or the computer slept begins with the soft beep', async () => {
  const { arm, close } = await start();
  arm();
  close();
  // A week is far beyond the 690 seconds, yet the restart must not raise man overboard at once:
  // the sailor gets the soft beep and time to answer.
  pass(7 * 24 * 3600);
  const next = await start();
  expect([next.phase(), next.sounds(), next.overboard()]).toEqual(['prealarm', 'watch-due', null]);
  next.tap();
  // The same for sleep: the clock jumps an hour past the check-in while no timer runs.
  vi.setSystemTime(Date.now() + 3_600_000);
  pass(1);
  expect([next.phase(), next.overboard()]).toEqual(['prealarm', null]);
});

test('a reload keeps the remaining time, and later the man-overboard alarm', async () => {
  const { arm, close } = await start();
  arm();
  pass(300);
  close();
  const next = await start();
  expect(next.useWatchkeeping.getState()).toMatchObject({ phase: 'armed', secondsRemaining: 300 });
  // Together with the 300 seconds before the reload this makes 700, past the 690 at which the
  // alarm is due.
  pass(400);
  expect(next.phase()).toBe('triggered');
  next.close();
  const last = await start();
  expect([last.phase(), last.sounds()]).toEqual(['triggered', 'mob']);
});

/** Restores a backup as it was made with the storage's content at that time, and reloads the page. */
async function restore(saved: ReadonlyMap<string, string>, { close }: { close: () => void }) {
  const { isTransientKey } = await import('../../core/store/storedValue');
  // Transient entries are left out, so a running watch keeps its own. Writing comes before
  // closing, so that the program is still running when its storage changes.
  for (const [key, text] of saved) if (!isTransientKey(key)) localStorage.setItem(key, text);
  close();
  return start();
}

test('a restored backup neither arms the timer, nor disarms or changes one that runs', async () => {
  const before = await start();
  before.updateSettings({ intervalMinutes: 20 });
  // Copied into a new Map, because the storage changes further on.
  const savedWhileOff = new Map(storage());
  before.updateSettings({ intervalMinutes: 5 });
  before.arm();
  const savedWhileArmed = new Map(storage());
  // Earlier versions saved these, too.
  savedWhileArmed.set('brivanta-watchkeeping', '{"intervalMinutes":5,"enabled":true}');
  savedWhileArmed.set('brivanta-watchkeeping-tap', '2026-06-13T23:00:00.000Z');
  const running = await restore(savedWhileOff, before);
  pass(60);
  // Five minutes less the 60 seconds passed are 240: the watch goes on with the interval it was
  // armed with, not with the 20 minutes of the backup.
  expect(running.useWatchkeeping.getState()).toMatchObject({ phase: 'armed', secondsRemaining: 240 });
  running.disarm();
  // After three weeks a restored check-in would be long overdue, so a timer armed by the backup
  // would show itself by its phase or an alarm.
  vi.setSystemTime(Date.now() + 21 * 24 * 3_600_000);
  const later = await restore(savedWhileArmed, running);
  pass(3600);
  expect([later.phase(), later.overboard(), later.problems()]).toEqual(['idle', null, []]);
  expect(later.useWatchkeeping.getState().settings.intervalMinutes).toBe(5);
});

test('setting the clock back neither delays a check-in nor ends an alarm', async () => {
  const { arm, phase, close } = await start();
  const setBack = () => vi.setSystemTime(Date.now() - 3_600_000);
  arm();
  pass(300);
  setBack();
  // 300 and 301 seconds have really passed, one more than the interval, although the clock shows
  // almost an hour less than at arming.
  pass(301);
  expect(phase()).toBe('prealarm');
  pass(30);
  setBack();
  pass(1);
  expect(phase()).toBe('alarm');
  close();
  // The stored check-in is now in the future. The restart can't tell how long ago it was, and
  // begins with the soft beep.
  vi.setSystemTime(Date.now() - 86_400_000);
  const again = await start();
  expect(again.phase()).toBe('prealarm');
});

test('after the clock was set back, a missed check-in still widens the search by the time since the last one', async () => {
  const { arm, boatAt, overboard, phase, close } = await start();
  const { uncertaintyOf } = await import('../mob/mobEvent');
  arm();
  pass(300);
  vi.setSystemTime(Date.now() - 7_200_000);
  // The alarm comes 690 seconds after arming, and the first position 5 seconds later. By the clock
  // alone the check-in would be later than the alarm.
  pass(395);
  boatAt(43, 7);
  const event = overboard();
  // A precision of -1 allows a difference of less than 5 seconds.
  expect(event && uncertaintyOf(event).seconds).toBeCloseTo(690, -1);
  close();
  const again = await start();
  again.cancelMob();
  pass(5);
  expect([phase(), again.overboard()]).toEqual(['triggered', null]);
});

test.each([
  { rule: 'setting the clock forward causes no early beep', sleptMs: 0, next: 'armed' },
  { rule: 'after the computer has slept past a check-in, it beeps', sleptMs: 3_600_000, next: 'prealarm' },
])('$rule', async ({ sleptMs, next }) => {
  let upMs = 1e6;
  // The uptime doesn't follow the clock. If both jump by an hour, the computer has slept; if only
  // the clock does, it was set.
  const app = { getUptimeMs: async () => upMs + performance.now() };
  vi.stubGlobal('desktopBridge', { isDesktop: true, app, keepAwake: async () => true });
  const { arm, tap, phase, useWatchkeeping } = await start();
  arm();
  // The asynchronous variant lets the promise of getUptimeMs resolve between the timers.
  await vi.advanceTimersByTimeAsync(300_000);
  vi.setSystemTime(Date.now() + 3_600_000);
  upMs += sleptMs;
  const phases = new Set<string>();
  for (let second = 0; second < 20; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    phases.add(phase());
  }
  // A Set keeps the order of insertion, so its last element is the phase that appeared last. A
  // size of 1 proves that no beep came in between.
  expect([...phases].at(-1)).toBe(next);
  expect(phases.size).toBe(next === 'armed' ? 1 : 2);
  // 600 less the 300 before the change and the 20 after it; the hour on the clock doesn't count.
  if (next === 'armed') expect(useWatchkeeping.getState().secondsRemaining).toBe(280);
  vi.setSystemTime(Date.now() + 3_600_000);
  tap(); // before the host has reported the change of the clock
  await vi.advanceTimersByTimeAsync(20_000);
  // 600 less 20: the check-in counts from the tap, even though the clock had just changed.
  expect(useWatchkeeping.getState().secondsRemaining).toBe(580);
});

test('a check-in in one window counts in all, and only one of them raises the man-overboard alarm', async () => {
  const first = await start();
  const second = await start();
  // Both programs run in one page here, so the test passes on the changes of these stored entries
  // itself.
  const notifyAll = () =>
    notifyOtherWindows('brivanta-watchkeeping', 'brivanta-watchkeeping-check-in', 'brivanta-mob');
  first.arm();
  notifyAll();
  pass(605);
  expect([first.phase(), second.phase()]).toEqual(['prealarm', 'prealarm']);
  first.tap();
  notifyAll();
  expect([second.phase(), second.sounds()]).toEqual(['armed', null]);
  // Again 690 seconds, now from the check-in. If the second window raised an alarm of its own, its
  // event would remain after the first has cancelled.
  pass(690);
  notifyAll();
  first.cancelMob();
  notifyAll();
  pass(60);
  expect([first.overboard(), second.overboard(), second.sounds()]).toEqual([null, null, 'watch-stopped']);
  second.disarm();
  notifyAll();
  expect(first.phase()).toBe('idle');
});
