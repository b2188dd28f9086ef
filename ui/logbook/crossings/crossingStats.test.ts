/*
 * Checks the figures of a crossing, the sentences made from them and the comparison with a polar.
 * The crossings are built from partial log entries whose time and latitude follow from their
 * position in the list, so distances and durations can be worked out by hand. The first test also
 * takes a report through storage form and translation.
 */
import { expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import type { Polar } from '../../routing/polar/polar';
import type { LogEntry } from '../automatic/logbook';
import { logEntry } from '../automatic/logEntryForTests';
import { crossingReport, formatCrossingSummary } from './crossingReport';
import { computeCrossingStats, computePolarEfficiency } from './crossingStats';

/** A crossing northward along 5° W, with an entry each hour and tenth of a degree. */
const crossing = (...entries: Partial<LogEntry>[]): LogEntry[] =>
  entries.map((entry, i) =>
    logEntry({ timestamp: new Date(Date.UTC(2026, 5, 12, i)).toISOString(), lat: 48 + i / 10, ...entry }),
  );

test('the distance is measured between the positions, and the mean of winds on either side of north is north', () => {
  const stats = computeCrossingStats(
    crossing(
      { speedKts: 5, windSpeed: 10, windDir: 350, pressure: 1010 },
      { speedKts: 7, windSpeed: 20, windDir: 10, pressure: 1004 },
      { windSpeed: 40, windDir: 180, windFrom: 'forecast' }, // not measured, so it doesn't count
    ),
  );
  // Three hourly entries span 2 hours. The mean wind is (10 + 20) / 2 = 15; with the forecast
  // entry it would be above 23 and the maximum 40.
  expect(stats).toMatchObject({ durationHours: 2, maxSpeedKts: 7, avgWindSpeed: 15, maxWindSpeed: 20 });
  expect(stats.totalDistanceNm).toBeCloseTo(12, 1); // a fifth of a degree of latitude
  // Compares the cosine because a mean just below 360° is as much north as one just above 0°. A
  // missing direction becomes 180°, whose cosine of -1 fails the test.
  expect(Math.cos((stats.predominantWindDir ?? 180) * RAD)).toBeCloseTo(1);
  const comparison = { avgEfficiency: 84.6, samplesUsed: 2 };
  // The average speed in it is 12 NM / 2 h = 6.0 kts, taken from the positions and not from the
  // logged speeds.
  const narrative = formatCrossingSummary(stats, comparison);
  expect(narrative).toBe(
    'Crossing of 12.0 NM completed in 2.0 hours. Average speed: 6.0 kts, max: 7.0 kts. ' +
      'Wind: avg 15 kts, max 20 kts. Pressure range: 1004-1010 hPa. Polar efficiency: 85% (2 samples).',
  );
  const stored = { stats, polarComparison: comparison, narrative };
  expect(crossingReport(stored, 'fr')).toMatch(/^Traversée de 12,0 NM en 2,0 heures\./);
  expect(crossingReport({ ...stored, narrative: 'A fine crossing.' }, 'fr')).toBe('A fine crossing.');
});

test('values that were not logged stay unknown', () => {
  const stats = computeCrossingStats(crossing({}, {}));
  expect(stats).toMatchObject({ avgWindSpeed: null, predominantWindDir: null, pressureRange: null });
  // A tenth of a degree of latitude in one hour is 6 NM at 6 kts. The maximum is left out, as it
  // would need a logged speed.
  expect(formatCrossingSummary(stats, null)).toBe(
    'Crossing of 6.0 NM completed in 1.0 hours. Average speed: 6.0 kts.',
  );
  expect(formatCrossingSummary(computeCrossingStats([]), null)).toBe('No logbook entries to summarize.');
});

test('the boat is compared with its polar only if it moved, in measured wind and known waves', () => {
  // The rows of `speeds` follow `twa` and the columns `tws`. At 90° both columns hold 8, so any
  // wind between 10 and 20 kts gives 8.
  const polar: Polar = {
    name: '',
    tws: [10, 20],
    twa: [0, 90, 180],
    speeds: [
      [0, 0],
      [8, 8],
      [6, 6],
    ],
  };
  const water = { speedThroughWater: 6, waveHeight: 0 };
  // Heading 0 with wind from 90 is a true wind angle of 90°. `speedKts` differs from the speed
  // through the water on purpose: using it would give 100 percent, not 75.
  const beam = { ...water, heading: 0, speedKts: 8, windSpeed: 12, windDir: 90 };
  // Each entry after the first breaks one condition: measured wind, movement through the water,
  // known waves.
  const entries = crossing(
    beam,
    { ...beam, windFrom: 'forecast' },
    { ...beam, speedThroughWater: 0 },
    { ...beam, waveHeight: null },
  );
  expect(computePolarEfficiency(entries, polar)).toEqual({ avgEfficiency: 75, samplesUsed: 1 }); // 6 of the polar's 8 knots
  expect(computePolarEfficiency(entries.slice(1), polar)).toBeNull();
});
