/*
 * Checks the table of sailing regions and grid points with their monthly climate, the scores that
 * rank a zone's months, and the climate at a free position. Winds are checked against ranges,
 * while names, order and scores are compared exactly. A zone calculates its months on first access
 * and then returns the same array, so a test must copy it before sorting.
 */
import { describe, expect, test } from 'vitest';
import { compass8 } from '../../../common/compass';
import { climateAt, loadClimatology } from './climatology';
import { findZoneById, nearestZoneId, OCEAN_ZONES, zoneMonthData } from './oceanZones';
import { rankMonthsByScore, type ZoneMonth, zoneMonthScore } from './zoneMonth';

test('the zones are sorted by id, have twelve months each, and their wind roses match the prevailing wind', () => {
  const ids = OCEAN_ZONES.map((zone) => zone.id);
  expect(ids.slice(0, 5)).toEqual([
    'azores-high',
    'bay-of-bengal',
    'cape-good-hope',
    'caribbean',
    'grid-0n-0e',
  ]);
  // Sorts a copy, because `sort` works in place and `ids` would otherwise be compared with itself.
  expect(ids).toEqual([...ids].sort());
  // Sorting keeps duplicates, and `findZoneById` would find only the first of them.
  expect(new Set(ids).size).toBe(ids.length);
  for (const { id, monthlyData } of OCEAN_ZONES) {
    expect(monthlyData.map((data) => data.month)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]);
    for (const { windDirection, windRose } of monthlyData) {
      expect(windRose.reduce((sum, { percent }) => sum + percent, 0)).toBeCloseTo(100, 0);
      const maxPercent = Math.max(...windRose.map(({ percent }) => percent));
      const prevailing = windRose.find(({ direction }) => direction === compass8(windDirection));
      // The sector of the zone's wind direction needn't be the fullest one, but must come within 3
      // points of it. A rose without that sector gives undefined and fails.
      expect(prevailing?.percent, id).toBeGreaterThan(maxPercent - 3);
    }
  }
});

test.each([
  { id: 'nat-trades', month: 1, from: [45, 90], kn: [12, 16] },
  { id: 'nat-trades', month: 7, from: [45, 90], kn: [12, 16] },
  { id: 'bay-of-bengal', month: 1, from: [22, 68], kn: [7, 12] },
  { id: 'bay-of-bengal', month: 7, from: [202, 248], kn: [12, 18] },
  { id: 'roaring-forties-pac', month: 1, from: [248, 292], kn: [12, 18] },
  { id: 'roaring-forties-pac', month: 6, from: [248, 292], kn: [16, 24] },
])(
  'the wind of $id in month $month comes from the sector $from°, with $kn knots',
  ({ id, month, from: [min = 0, max = 0], kn }) => {
    // The fallbacks lie outside every range of the table, so a missing record fails the test.
    const { windDirection = -1, windSpeed = 0 } = zoneMonthData(id, month) ?? {};
    expect(windDirection).toBeGreaterThan(min);
    expect(windDirection).toBeLessThan(max);
    expect(windSpeed).toBeGreaterThan(kn[0] ?? 0);
    expect(windSpeed).toBeLessThan(kn[1] ?? 0);
  },
);

test('the roaring forties are strongest in June', () => {
  const year = findZoneById('roaring-forties-pac')?.monthlyData ?? [];
  // Without the copy, the sort would reorder the zone's cached year for the tests that follow.
  const strongest = [...year].sort((a, b) => b.windSpeed - a.windSpeed)[0];
  expect(strongest?.month).toBe(6);
});

// At 5°N 20°W the grid points on the equator and at 10°N are equally far; only a smaller distance
// replaces the nearest so far, so the earlier id stays. A distance of NaN doesn't count as
// smaller, which leaves null.
describe('the nearest zone', () => {
  test.each<[why: string, lat: number, lng: number, id: string | null]>([
    ['is that at the position itself', 38, -28, 'azores-high'],
    ['is the first in the table if two are equally near', 5, -20, 'grid-0n-20w'],
    ['can lie across the date line', -20, -179.9, 'grid-20s-180e'],
    ['is null for an invalid position', Number.NaN, 0, null],
  ])('%s', (_, lat, lng, id) => expect(nearestZoneId(lat, lng)).toBe(id));
});

test('an unknown zone or month has no record', () => {
  expect(zoneMonthData('azores-high', 13)).toBeNull();
  expect(zoneMonthData('atlantis', 1)).toBeNull();
});

test('a grid point is named after its ocean and place', () => {
  expect(findZoneById('grid-10n-20w')).toMatchObject({
    name: 'N. Atlantic 10°N 20°W',
    description: 'Grid point 10°N 20°W — COADS climatology',
  });
  // Several of these lie next to a border: the equator counts as north, at 10°N the Atlantic
  // begins at 83°W, between 90°W and 80°W, and from 50°S on it is the Southern Ocean.
  const names = [
    'grid-0n-0e',
    'grid-20n-60e',
    'grid-10n-90w',
    'grid-10n-80w',
    'grid-40s-180e',
    'grid-50s-80e',
  ];
  expect(names.map((id) => findZoneById(id)?.name)).toEqual([
    'N. Atlantic 0° 0°',
    'N. Indian Ocean 20°N 60°E',
    'N. Pacific 10°N 90°W',
    'N. Atlantic 10°N 80°W',
    'S. Pacific 40°S 180°E',
    'Southern Ocean 50°S 80°E',
  ]);
});

describe('months', () => {
  // By default a month that loses no points, so each case shows just the effect of the values it
  // sets.
  const month = (values: Partial<ZoneMonth>): ZoneMonth => ({
    month: 1,
    windDirection: 0,
    windSpeed: 12,
    calmsPercent: 0,
    galesPercent: 0,
    waveHeight: 1,
    currentDirection: 0,
    currentSpeed: 0,
    windRose: [],
    ...values,
  });

  // From 100, a month loses 3 for each per cent of gales and half a point for each of calms. It also loses some for waves above
  // 1.5 m, and for a wind below 5 or above 25 kn.
  test.each<[Partial<ZoneMonth>, number]>([
    [{ galesPercent: 4, waveHeight: 1, calmsPercent: 10, windSpeed: 12 }, 83],
    [{ galesPercent: 12, waveHeight: 3.5, calmsPercent: 2, windSpeed: 26 }, 13],
    [{ galesPercent: 3, waveHeight: 2, calmsPercent: 5, windSpeed: 4 }, 71],
    [{ galesPercent: 40 }, 0],
  ])('%j score %i', (values, score) => expect(zoneMonthScore(month(values))).toBe(score));

  test('in the cyclone season score nothing and are never the best', () => {
    const westOfFiji = {
      lat: -18,
      lng: 176,
      monthlyData: [month({ month: 2 }), month({ month: 7, galesPercent: 9 })],
    };
    // July loses 3 × 9 = 27 points for gales. February has neither gales nor calms, yet gets 0
    // because of the cyclone season at this position.
    expect(rankMonthsByScore(westOfFiji)).toEqual([
      { month: 7, score: 73 },
      { month: 2, score: 0 },
    ]);
    expect(findZoneById('nat-trades')?.bestMonths).toEqual([12, 1, 2, 3, 4, 5]);
    expect(findZoneById('spac-trades')?.bestMonths).toEqual([5, 6, 7, 8, 9, 10]);
    // The list given for this zone also has November and December, which are dropped as months of
    // a cyclone season.
    expect(findZoneById('bay-of-bengal')?.bestMonths).toEqual([1, 2, 3]);
  });
});

describe('the climate at any position', () => {
  test.each([
    { where: 'the Atlantic trades', lat: 16, lng: -40, month: 1, from: 68, kn: 15 },
    { where: 'the Arabian Sea in the monsoon', lat: 12, lng: 58, month: 7, from: 228, kn: 27 },
    { where: 'the date line', lat: 12, lng: 180, month: 1, from: 65, kn: 16 },
  ])('$where: wind from $from° with $kn knots', async ({ lat, lng, month, from, kn }) => {
    const climate = climateAt(await loadClimatology(), lat, lng, month);
    // Without a record, 999 makes the difference far too large. A plain difference is enough
    // because no expected direction is near north, where 359° and 1° would seem far apart.
    expect(Math.abs((climate?.windDirection ?? 999) - from)).toBeLessThan(8);
    expect(Math.abs((climate?.windSpeed ?? 999) - kn)).toBeLessThan(2);
  });

  test('is unknown where ships never reported', async () => {
    expect(climateAt(await loadClimatology(), 45, 90, 1)).toBeNull();
  });
});
