import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => vi.unstubAllGlobals());

test.each([
  { why: 'whose host holds off sleep', isHeld: true, told: [] },
  { why: 'whose host can’t', isHeld: false, told: ['mayFallAsleep'] },
  { why: 'with Windows, on power', isHeld: true, platform: 'Win32', charging: true, told: [] },
  {
    why: 'with Windows, on batteries',
    isHeld: true,
    platform: 'Win32',
    charging: false,
    told: ['sleepsOnBattery'],
  },
])('a watch on a computer $why tells $told', async ({ isHeld, platform = 'Linux', charging, told }) => {
  vi.resetModules();
  const battery = charging === undefined ? null : Object.assign(new EventTarget(), { charging });
  vi.stubGlobal('navigator', { platform, getBattery: async () => battery });
  const asked: boolean[] = [];
  const host = {
    isDesktop: true,
    keepAwake: async (isWanted: boolean) => asked.push(isWanted) > 0 && isHeld,
  };
  vi.stubGlobal('desktopBridge', host);
  const { keepAwake } = await import('./keepAwake');
  const { alarm } = await import('./texts');
  const { useProblems } = await import('../store/problems');
  const problems = () => useProblems.getState().problems.map(({ text }) => text);

  keepAwake('alarm', true);
  await new Promise((resolve) => setTimeout(resolve));
  expect(problems()).toEqual([]); // there are more urgent things to read
  keepAwake('anchor', true);
  await new Promise((resolve) => setTimeout(resolve));
  expect(problems()).toEqual(told.map((name) => alarm[name as keyof typeof alarm]));
  keepAwake('alarm', false);
  keepAwake('anchor', false);
  expect(asked).toEqual([false, true, false]);
});
