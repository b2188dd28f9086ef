/*
 * Checks the forms of a duration where rounding or the limit of a unit decides the text, first in
 * English, then in French. The formats read the language from one shared store at each call, so it
 * is set back to English after each test.
 */
import { afterEach, expect, test } from 'vitest';
import {
  formatDaysHours,
  formatDaysHoursMinutes,
  formatDurationMinutes,
  formatElapsed,
  formatEtaHours,
  formatMinutesSeconds,
  formatReadingAge,
  formatReplayDuration,
  formatSailSegmentDuration,
  formatTransferTime,
} from './durations';
import { useLanguage } from './language';

afterEach(() => useLanguage.setState({ language: 'en' }));

// 2.999 hours become 180 minutes before the split, so they read "3h". 23.999 is still below 24 and
// takes the form without days: "24h".
test.each<[format: (value: number) => string, value: number, text: string]>([
  [formatEtaHours, 31.34, '31h20'],
  [formatEtaHours, 2.999, '3h'],
  [formatDaysHoursMinutes, 23.999, '24h'],
  [formatDaysHoursMinutes, 24.01, '1d 0h01'],
  [formatSailSegmentDuration, 0.999, '1h'],
  [formatDurationMinutes, 120, '2h00'],
  [formatDaysHours, 0, '0h'],
  [formatDaysHours, 47.6, '2d'],
  [formatReadingAge, 48_000, '45 s'],
  [formatReadingAge, 5_400_000, '1h'],
  [formatTransferTime, 330, '5m30s'],
  [formatElapsed, 75, '1:15'],
  [formatElapsed, 3725, '1:02:05'],
  [formatMinutesSeconds, 4500, '75:00'],
  [formatReplayDuration, 184_500_000, '2d 03:15'],
])('%o of %d is "%s"', (format, value, text) => expect(format(value)).toBe(text));

test.each<[text: string, format: () => string]>([
  ['31 h 20', () => formatEtaHours(31.34)],
  ['3 h', () => formatEtaHours(2.999)],
  ['1 j 0 h 01', () => formatDaysHoursMinutes(24.01)],
  ['5 min 30 s', () => formatTransferTime(330)],
  ['45 min', () => formatDurationMinutes(45)],
])('in French a duration is "%s"', (text, format) => {
  useLanguage.setState({ language: 'fr' });
  // The texts have no-break blanks; replacing them lets the rows above use plain ones.
  expect(format().replaceAll('\u00a0', ' ')).toBe(text);
});
