import { expect, test } from 'vitest';
import { windStatistics } from './windClimate';

test('without a mean direction all sectors are alike, and speeds follow the Rayleigh distribution', () => {
  const { meanKn, calmsPercent, galesPercent, windRose } = windStatistics({
    eastKn: 0,
    northKn: 0,
    spreadKn: 12,
  });
  expect(meanKn).toBeCloseTo(12 * Math.sqrt(Math.PI / 2), 2);
  expect(calmsPercent).toBeCloseTo(100 * (1 - Math.exp(-(4 ** 2) / (2 * 12 ** 2))), 2);
  expect(galesPercent).toBeCloseTo(100 * Math.exp(-(28 ** 2) / (2 * 12 ** 2)), 2);
  for (const sector of windRose) expect(sector.percent).toBeCloseTo(12.5, 2);
});

test('a wind as strong as its spread has a mean of 1.5486 times both', () => {
  expect(windStatistics({ eastKn: 6, northKn: 8, spreadKn: 10 }).meanKn).toBeCloseTo(15.486, 2);
});

test('trade winds blow from their own side of the rose, and stronger there', () => {
  const { windRose } = windStatistics({ eastKn: -13, northKn: 0, spreadKn: 5 });
  const [, ne, e, se, , , w] = windRose;
  expect(e?.percent).toBeCloseTo(68, 0); // within 22.5° of the mean direction
  expect(ne?.percent).toBeCloseTo(se?.percent ?? 0, 5);
  expect(e?.avgSpeed).toBeGreaterThan(2 * (w?.avgSpeed ?? 0));
});
