/*
 * Runs `keepAwake` on several kinds of computer with a fake desktop host, and checks which sleep
 * warnings reach the list of problems and what the host was asked. The module keeps its reasons
 * and locks in module state and calls the host as soon as it loads, so each case resets the
 * modules and imports them only after the globals are stubbed.
 */
import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => vi.unstubAllGlobals());

test.each([
  { why: 'that the host keeps awake', isHeld: true, warnings: [] },
  { why: 'that the host can’t keep awake', isHeld: false, warnings: ['mayFallAsleep'] },
  { why: 'with Windows, on power', isHeld: true, platform: 'Win32', charging: true, warnings: [] },
  {
    why: 'with Windows, on batteries',
    isHeld: true,
    platform: 'Win32',
    charging: false,
    warnings: ['sleepsOnBattery'],
  },
])('a watch on a computer $why warns of $warnings', async (computer) => {
  const { isHeld, platform = 'Linux', charging, warnings } = computer;
  vi.resetModules();
  const battery = charging === undefined ? null : Object.assign(new EventTarget(), { charging });
  vi.stubGlobal('navigator', { platform, getBattery: async () => battery });
  const requests: boolean[] = [];
  const host = {
    isDesktop: true,
    // `push` returns the new length, which is above 0, so this records the request and answers
    // with `isHeld`.
    keepAwake: async (isWanted: boolean) => requests.push(isWanted) > 0 && isHeld,
  };
  vi.stubGlobal('desktopBridge', host);
  const { keepAwake } = await import('./keepAwake');
  const { alarm } = await import('./texts');
  const { useProblems } = await import('../store/problems');
  const problems = () => useProblems.getState().problems.map(({ text }) => text);

  keepAwake('alarm', true);
  // Lets the host's answer and the battery reading arrive before the problems are read.
  await new Promise((resolve) => setTimeout(resolve));
  expect(problems()).toEqual([]); // no warning for an alarm alone
  keepAwake('anchor', true);
  await new Promise((resolve) => setTimeout(resolve));
  expect(problems()).toEqual(warnings.map((name) => alarm[name as keyof typeof alarm]));
  keepAwake('alarm', false);
  keepAwake('anchor', false);
  // The second reason sends no request because the wish is unchanged, and only the end of the last
  // reason releases the lock.
  expect(requests).toEqual([false, true, false]); // at first a new page releases the lock of the one before it
});
