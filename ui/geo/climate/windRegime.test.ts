/*
 * Pins the exact sentences of `describeWindRegime` and the limits of `galeRiskLevel`. The values
 * lie on or just beside the limits, so a changed comparison shows up as a missing or different
 * sentence.
 */
import { expect, test } from 'vitest';
import { describeWindRegime, galeRiskLevel } from './windRegime';
import type { ZoneMonth } from './zoneMonth';

/** A month with these shares and speeds for N, NE, E and so on, and with no remarkable calms, gales or waves. */
function month(sectors: [percent: number, kn: number][], values: Partial<ZoneMonth> = {}): ZoneMonth {
  // Names go by position, and sectors not given are absent from the rose, not zero.
  const names = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'];
  return {
    month: 1,
    windDirection: 0,
    windSpeed: 10,
    calmsPercent: 5,
    galesPercent: 2,
    waveHeight: 2,
    currentDirection: 0,
    currentSpeed: 0,
    windRose: sectors.map(([percent, avgSpeed], i) => ({ direction: names[i] ?? '', percent, avgSpeed })),
    ...values,
  };
}

// Limits apply before rounding: 24.9 is printed as 25% but is still "Primary", and 14.9 as 15% but
// is "Variable". A second sector of 9.9% is left out, and one of 13 kts beside 10 isn't yet
// "strongest", while 13.1 is.
test.each<[why: string, ZoneMonth, en: string]>([
  ['a steady wind', month([[5, 8], [61.6, 14.6]]), 'Dominant wind from NE (62% of time, 15 kts — moderate breeze). These two sectors cover 67% of observations — predictable wind.'], // biome-ignore format: a row
  ['a wind at the limit of "dominant"', month([[25, 3.9], [9.9, 3]]), 'Dominant wind from N (25% of time, 4 kts — light air).'], // biome-ignore format: a row
  ['a primary wind', month([[24.9, 34], [10, 36]]), 'Primary wind from N (25%, 34 kts — gale). Secondary component from NE (10%, 36 kts).'], // biome-ignore format: a row
  ['a variable wind', month([[14.9, 10], [9, 13.1]]), 'Variable winds with no clear dominant direction. N is most frequent (15%). Strongest winds from NE (13 kts average).'], // biome-ignore format: a row
  ['a wind at the limit of "predictable"', month([[30, 10], [10, 13]]), 'Dominant wind from N (30% of time, 10 kts — gentle breeze). Secondary component from NE (10%, 13 kts). These two sectors cover 40% of observations — predictable wind.'], // biome-ignore format: a row
  ['a month without a wind rose', month([]), ''],
])('the description of %s', (_, data, text) => expect(describeWindRegime(data, 'en')).toBe(text));

test('remarkable calms, gales and waves are described, in both languages', () => {
  // All three values lie exactly on their limits, which count as inside. The expected French has a
  // no-break space before each percent sign.
  const calm = month([[25, 5]], { calmsPercent: 1, galesPercent: 3, waveHeight: 1 });
  expect(describeWindRegime(calm, 'fr')).toBe(
    'Vent dominant de secteur N (25\u00a0% du temps, 5 kts — légère brise). Calmes rares (1\u00a0%) — bon potentiel voile. Force 7 ou plus 3\u00a0% du temps — risque modéré. Mer peu formée (1,0 m moyen).',
  );
  const rough = month([[25, 5]], { calmsPercent: 10, galesPercent: 10.5, waveHeight: 3 });
  // The 10.5 shows that the share of gales is printed unrounded.
  expect(describeWindRegime(rough, 'en')).toContain(
    '10% calms — expect frequent motoring. 10.5% of the time force 7 or more — watch weather windows carefully. Significant swell: 3.0 m average — rough sea.',
  );
});

// 3 and 10 still belong to the lower level.
test.each([
  [3, 'low'],
  [10, 'medium'],
  [10.1, 'high'],
])('%d percent of gales are a %s risk', (gales, level) => expect(galeRiskLevel(gales)).toBe(level));
