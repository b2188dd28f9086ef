/*
 * Runs `openInterruptions` against a stub of the desktop host and checks when the alarm for a lost
 * watch sounds, what the host is told, and that starting a watch ends the alarm.
 */
import { expect, test, vi } from 'vitest';
import { startEachTestAt, startProgram } from './programForTests';

startEachTestAt('2026-06-12T02:00Z');

/**
 * Has to match the constant in `interruptions`: with a shorter wait the test would look before the
 * alarm is decided.
 */
const RESUMED_MS = 15_000;

test.each([
  { after: 'a crash', isUnattended: true, sounds: 'watch-lost' },
  { after: 'a crash, with a watch that resumes', isUnattended: true, resumes: true, sounds: null },
  { after: 'a power cut, when the sailor has started the program', isUnattended: false, sounds: null },
])('after $after the alarm that no watch is on: $sounds', async ({ isUnattended, resumes, sounds }) => {
  const reports: boolean[] = [];
  const watches = {
    takeInterruption: async () => ({ from: Date.now() - 5000, isClosed: false, isUnattended }),
    report: async (isOn: boolean) => reports.push(isOn),
    onQuitAsked: () => () => {},
  };
  vi.stubGlobal('desktopBridge', { isDesktop: true, watches, keepAwake: async () => true });
  const program = await startProgram();
  const { openInterruptions } = await import('./interruptions');
  const { setActiveWatch } = await import('../core/session/activeWatches');
  const close = openInterruptions();
  // Comes before the wait is over, so the first report is already `true` and no alarm is due.
  if (resumes) setActiveWatch('anchor', ['Anchor Watch', 'Veille au mouillage']);
  await vi.advanceTimersByTimeAsync(RESUMED_MS + 1);
  expect(program.sounds()).toBe(sounds);
  expect(reports).toEqual(sounds ? [] : [resumes ?? false]); // a page that crashes now has to sound the alarm again
  // If the watch had resumed before, the host already knows, and its last report simply stays
  // `true`.
  setActiveWatch('anchor', ['Anchor Watch', 'Veille au mouillage']);
  await vi.advanceTimersByTimeAsync(1);
  expect(program.sounds()).toBeNull();
  expect(reports.at(-1)).toBe(true);
  close();
});
