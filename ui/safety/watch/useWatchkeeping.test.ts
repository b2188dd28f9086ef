import { expect, test, vi } from 'vitest';
import { notifyOtherWindows, startEachTestAt, startProgram } from '../programForTests';

startEachTestAt('2026-06-13T23:00:00Z');

async function start() {
  const program = await startProgram();
  const mob = await import('../mob/useManOverboard');
  const watch = await import('./useWatchkeeping');
  const ends = [mob.openManOverboard(), watch.openWatchkeeping()];
  return {
    ...program,
    ...watch,
    cancelMob: mob.cancel,
    overboard: () => mob.useManOverboard.getState().event,
    phase: () => watch.useWatchkeeping.getState().phase,
    close: () => {
      for (const end of ends) end();
    },
  };
}

const pass = (seconds: number) => vi.advanceTimersByTime(1000 * seconds);

test('a missed check-in beeps, then alarms, and raises a man overboard once, with the place of the last check-in', async () => {
  const { arm, boatAt, phase, sounds, overboard, tap, cancelMob } = await start();
  boatAt(43, 7);
  arm();
  pass(599);
  expect([phase(), sounds()]).toEqual(['armed', null]);
  pass(1);
  expect([phase(), sounds()]).toEqual(['prealarm', 'watch-due']);
  pass(30);
  expect([phase(), sounds()]).toEqual(['alarm', 'watch-missed']);
  pass(58);
  boatAt(43.1, 7);
  expect(overboard()).toBeNull();
  pass(2);
  expect([phase(), sounds()]).toEqual(['triggered', 'mob']);
  expect(overboard()).toMatchObject({
    latitude: 43.1,
    checkIn: { latitude: 43, at: '2026-06-13T23:00:00.000Z' },
  });
  cancelMob();
  pass(3600);
  expect([phase(), overboard()]).toEqual(['triggered', null]);
  tap();
  expect(phase()).toBe('armed');
});

test('a timer that has stopped with its man overboard says so once that is cancelled', async () => {
  const { arm, cancelMob, phase } = await start();
  const { useAlarms } = await import('../../core/alarm/alarms');
  const raised = () => useAlarms.getState().raised.map(({ alarm }) => alarm.id);
  arm();
  pass(700);
  expect(raised()).toEqual(['mob']);
  cancelMob();
  pass(1);
  expect(raised()).toEqual(['watch-stopped']);
  arm();
  expect([phase(), raised()]).toEqual(['armed', []]);
});

test('an answer ends the alarm; without the man overboard it goes on until then', async () => {
  const { arm, tap, updateSettings, phase, sounds } = await start();
  arm();
  updateSettings({ autoMobOnTimeout: false });
  pass(3600);
  expect([phase(), sounds()]).toEqual(['alarm', 'watch-missed']);
  tap();
  expect([phase(), sounds()]).toEqual(['armed', null]);
});

test('after a week with the program closed, or an hour asleep, it begins with the first beep', async () => {
  const { arm, close } = await start();
  arm();
  close();
  pass(7 * 24 * 3600);
  const next = await start();
  expect([next.phase(), next.sounds(), next.overboard()]).toEqual(['prealarm', 'watch-due', null]);
  next.tap();
  vi.setSystemTime(Date.now() + 3_600_000);
  pass(1);
  expect([next.phase(), next.overboard()]).toEqual(['prealarm', null]);
});

test('a reload keeps what remains of the interval, and raises nobody a second time', async () => {
  const { arm, close } = await start();
  arm();
  pass(300);
  close();
  const next = await start();
  expect(next.useWatchkeeping.getState()).toMatchObject({ phase: 'armed', secondsRemaining: 300 });
  pass(400);
  expect(next.phase()).toBe('triggered');
  next.close();
  const last = await start();
  expect([last.phase(), last.sounds()]).toEqual(['triggered', 'mob']);
});

test('a clock that is set back neither puts a check-in off nor ends an alarm', async () => {
  const { arm, phase, close } = await start();
  const setBack = () => vi.setSystemTime(Date.now() - 3_600_000);
  arm();
  pass(300);
  setBack();
  pass(301);
  expect(phase()).toBe('prealarm');
  pass(30);
  setBack();
  pass(1);
  expect(phase()).toBe('alarm');
  close();
  vi.setSystemTime(Date.now() - 86_400_000);
  const again = await start();
  expect(again.phase()).toBe('prealarm');
});

test.each([
  { what: 'a clock that is set forward makes no beep come early', sleptMs: 0, next: 'armed' },
  { what: 'a computer that has slept soon beeps', sleptMs: 3_600_000, next: 'prealarm' },
])('$what', async ({ sleptMs, next }) => {
  let upMs = 1e6;
  const app = { getUptimeMs: async () => upMs + performance.now() };
  vi.stubGlobal('desktopBridge', { isDesktop: true, app, keepAwake: async () => true });
  const { arm, tap, phase, useWatchkeeping } = await start();
  arm();
  await vi.advanceTimersByTimeAsync(300_000);
  vi.setSystemTime(Date.now() + 3_600_000);
  upMs += sleptMs;
  const phases = new Set<string>();
  for (let second = 0; second < 20; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    phases.add(phase());
  }
  expect([...phases].at(-1)).toBe(next);
  expect(phases.size).toBe(next === 'armed' ? 1 : 2);
  if (next === 'armed') expect(useWatchkeeping.getState().secondsRemaining).toBe(280);
  vi.setSystemTime(Date.now() + 3_600_000);
  tap(); // before the host has told of the clock
  await vi.advanceTimersByTimeAsync(20_000);
  expect(useWatchkeeping.getState().secondsRemaining).toBe(580);
});

test('an answer in one window counts in all, and all together raise one man overboard', async () => {
  const [one, other] = [await start(), await start()];
  const hear = () => notifyOtherWindows('brivanta-watchkeeping', 'brivanta-watchkeeping-tap', 'brivanta-mob');
  one.arm();
  hear();
  pass(605);
  expect([one.phase(), other.phase()]).toEqual(['prealarm', 'prealarm']);
  one.tap();
  hear();
  expect([other.phase(), other.sounds()]).toEqual(['armed', null]);
  pass(690);
  hear();
  one.cancelMob();
  hear();
  pass(60);
  expect([one.overboard(), other.overboard(), other.sounds()]).toEqual([null, null, 'watch-stopped']);
  other.disarm();
  hear();
  expect(one.phase()).toBe('idle');
});
