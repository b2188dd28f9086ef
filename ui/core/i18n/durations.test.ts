import { expect, test } from 'vitest';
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
