import { expect, test } from 'vitest';
import { gibraltarTideWindows } from './strait';

const at = (clock: string) => Date.parse(`2026-06-12T${clock}Z`);
const turn = (clock: string, isHigh: boolean) => ({ timeMs: at(clock), isHigh, heightM: isHigh ? 1 : 0 });
const TURNS = [turn('01:40', true), turn('07:50', false), turn('14:00', true), turn('20:10', false)];

const shown = (window: { startMs: number; endMs: number } | null) =>
  window && [window.startMs, window.endMs].map((ms) => new Date(ms).toISOString().slice(11, 16));

test.each([
  // At Tarifa the tide sets east from high to low water, and west from low to high water.
  ['while the water falls, the way east is open', '03:00', ['01:10', '07:50'], ['07:20', '14:00']],
  ['when low water has passed, the next way east comes', '09:00', ['13:30', '20:10'], ['07:20', '14:00']],
  ['what the tides known do not tell is not told', '15:00', ['13:30', '20:10'], null],
])('%s', (_, now, east, west) => {
  const windows = gibraltarTideWindows(TURNS, at(now));
  expect(shown(windows.transitEastbound)).toEqual(east);
  expect(shown(windows.transitWestbound)).toEqual(west);
});
