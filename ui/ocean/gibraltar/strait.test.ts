import { expect, test } from 'vitest';
import { gibraltarTideWindows } from './strait';

const timeMs = (clock: string) => Date.parse(`2026-06-12T${clock}Z`);
const turn = (clock: string, isHigh: boolean) => ({ timeMs: timeMs(clock), isHigh, heightM: isHigh ? 1 : 0 });
const TURNS = [turn('01:40', true), turn('07:50', false), turn('14:00', true), turn('20:10', false)];

const clockTimes = (window: { startMs: number; endMs: number } | null) =>
  window && [window.startMs, window.endMs].map((ms) => new Date(ms).toISOString().slice(11, 16));

test.each([
  // Eastbound from half an hour before high water to low water. Westbound, close to the shore, from 3½ hours after high water to 4
  // hours before the next one.
  ['the eastbound window is open while the water falls', '03:00', ['01:10', '07:50'], ['05:10', '10:00']],
  ['both are open for two hours, in different water', '06:00', ['01:10', '07:50'], ['05:10', '10:00']],
  ['after low water the next eastbound window is returned', '09:00', ['13:30', '20:10'], ['05:10', '10:00']],
  ['a window without a known end is left out', '15:00', ['13:30', '20:10'], null],
])('%s', (_, now, east, west) => {
  const windows = gibraltarTideWindows(TURNS, timeMs(now));
  expect(clockTimes(windows.transitEastbound)).toEqual(east);
  expect(clockTimes(windows.transitWestbound)).toEqual(west);
});
