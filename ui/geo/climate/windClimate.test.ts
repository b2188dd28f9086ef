/*
 * Compares `windStatistics` with cases whose results are known from closed formulas, then checks
 * the shape of the rose for a steady easterly wind.
 */
import { expect, test } from 'vitest';
import { windStatistics } from './windClimate';

test('without a prevailing wind all sectors are equal, and speeds follow the Rayleigh distribution', () => {
  const { meanKn, calmsPercent, galesPercent, windRose } = windStatistics({
    eastKn: 0,
    northKn: 0,
    spreadKn: 12,
  });
  expect(meanKn).toBeCloseTo(12 * Math.sqrt(Math.PI / 2), 2);
  // 4 and 28 are the calm and gale limits in knots; this gives about 5.4% calms and 6.6% gales.
  expect(calmsPercent).toBeCloseTo(100 * (1 - Math.exp(-(4 ** 2) / (2 * 12 ** 2))), 2);
  expect(galesPercent).toBeCloseTo(100 * Math.exp(-(28 ** 2) / (2 * 12 ** 2)), 2);
  for (const sector of windRose) expect(sector.percent).toBeCloseTo(12.5, 2);
});

test('if the mean vector is as long as the spread, the mean speed is 1.5486 times that', () => {
  expect(windStatistics({ eastKn: 6, northKn: 8, spreadKn: 10 }).meanKn).toBeCloseTo(15.486, 2); // the mean of a Rice distribution
});

test('trade winds are most frequent and strongest from their prevailing direction', () => {
  // The vector points to where the wind blows, so a negative `eastKn` is wind from the east.
  const { windRose } = windStatistics({ eastKn: -13, northKn: 0, spreadKn: 5 });
  const [, ne, e, se, , , w] = windRose;
  expect(e?.percent).toBeCloseTo(68, 0); // within 22.5° of the mean direction
  expect(ne?.percent).toBeCloseTo(se?.percent ?? 0, 5);
  expect(e?.avgSpeed).toBeGreaterThan(2 * (w?.avgSpeed ?? 0));
});
