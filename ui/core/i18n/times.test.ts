/*
 * Checks ages, day names and the time ruler at fixed moments, with the time zone stubbed where the
 * local date matters.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { dayLabel, formatUpdatedAgo, rulerDays } from './times';

const at = (time: string) => Date.parse(`2026-06-${time}:00Z`);

test.each([
  [0.5, '<1 min'],
  [59, '59 min'],
  [90, '1h30m'],
  [120, '2h'],
  [165 * 60 + 8, '7 d'], // 6.9 days
  [-120, '?'], // in the future: the clock was changed
])('%d minutes ago is %s', (minutes, text) => {
  // For -120, the time 0 is later than now plus an hour (-60 minutes), hence "?".
  expect(formatUpdatedAgo(0, minutes * 60_000)).toBe(text);
});

afterEach(() => vi.unstubAllEnvs());

test.each([
  { zone: 'Europe/Paris', now: '12T21:59', names: ['Today', 'Tom.', 'Sun'] },
  { zone: 'Europe/Paris', now: '12T22:00', names: ['Fri', 'Sat', 'Sun'] }, // locally it is Saturday already
  { zone: 'America/New_York', now: '12T03:59', names: ['Fri', 'Sat', 'Sun'] }, // locally it is still Thursday
  { zone: 'America/New_York', now: '12T04:00', names: ['Today', 'Tom.', 'Sun'] },
])('the UTC days are $names in $zone at $now', ({ zone, now, names }) => {
  // `dayLabel` compares the local date with the UTC date, so the zone decides whether "Today" may
  // be used.
  vi.stubEnv('TZ', zone);
  const days = ['12T23:00', '13T00:00', '14T01:00'].map((time) => dayLabel(at(time), at(now), 'en'));
  expect(days).toEqual(names);
});

test('a time ruler that begins in the afternoon has a short first day, with a mark at 18:00', () => {
  // Five steps lie 0.25 apart, so midnight, at index 3, starts the second day at 0.75.
  const steps = ['12T15:00', '12T18:00', '12T21:00', '13T00:00', '13T03:00'].map(at);
  expect(rulerDays(steps)).toEqual([
    { from: 0, to: 0.75, timeMs: steps[0], marks: [0.25] },
    { from: 0.75, to: 1, timeMs: steps[3], marks: [] },
  ]);
});
