import { expect, test } from 'vitest';
import { dayLabel, formatUpdatedAgo, rulerDays } from './times';

const at = (time: string) => Date.parse(`2026-06-${time}:00Z`);

test.each([
  [0.5, '<1 min'],
  [59, '59 min'],
  [90, '1h30m'],
  [120, '2h'],
  [165 * 60 + 8, '7 d'],
])('%d minutes ago is %s', (minutes, text) => {
  expect(formatUpdatedAgo(0, minutes * 60_000)).toBe(text);
});

test('days are named by UTC, whatever the zone', () => {
  const today = at('12T00:00');
  const names = ['12T23:00', '13T00:00', '14T01:00'].map((time) => dayLabel(at(time), today, 'en'));
  expect(names).toEqual(['Today', 'Tom.', 'Sun']);
});

test('a file from the afternoon on has a short first day and marks every six hours', () => {
  const steps = ['12T15:00', '12T18:00', '12T21:00', '13T00:00', '13T03:00'].map(at);
  expect(rulerDays(steps)).toEqual([
    { from: 0, to: 0.75, timeMs: steps[0], marks: [0.25] },
    { from: 0.75, to: 1, timeMs: steps[3], marks: [] },
  ]);
});
