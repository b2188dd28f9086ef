/*
 * Checks the polar table from text import to speed lookup, with expected numbers that can be
 * worked out by hand. Imported text becomes a draft in which a missing speed is null, and filling
 * the gaps turns it into a table that can be checked for implausible values. Other tests look up
 * speeds inside and outside a table's axes, extend a table by a row or column, and compute the
 * speed kept in waves.
 */
import { expect, test } from 'vitest';
import { BUILTIN_POLARS } from './builtinPolars';
import { implausibleValueIn } from './implausibleValue';
import { type Polar, polarSpeed } from './polar';
import {
  duplicateIn,
  gapsIn,
  type PolarDraft,
  withAnotherAngle,
  withAnotherWind,
  withGapsFilled,
} from './polarDraft';
import { importPolarText } from './polarText';
import { createWaveDeratingTable, interpolateWaveDerating, waveSpeedFactorModel } from './waveDerating';

const cruiser = BUILTIN_POLARS[0] as Polar;

// The third point lies halfway between 45° and 60° and halfway between 10 and 12 kn, so all four
// table speeds weigh the same and the result is 5.4 kn. In 45 kn of wind the last column applies
// unchanged.
test.each([
  { point: 'a breakpoint', twa: 90, tws: 12, kn: 6.8 },
  { point: 'the same angle on the other tack', twa: -90, tws: 12, kn: 6.8 },
  { point: 'the middle between four table speeds', twa: 52.5, tws: 11, kn: (4.8 + 5.3 + 5.5 + 6) / 4 },
  { point: 'more wind than the table has', twa: 110, tws: 45, kn: 7 },
])('the boat speed at $point is $kn kn', ({ twa, tws, kn }) => {
  expect(polarSpeed(cruiser, twa, tws)).toBeCloseTo(kn, 6);
});

test('below the first angle of a table the speed falls to 0 at 0°', () => {
  const polar = { name: '', tws: [10], twa: [40, 90], speeds: [[5], [7]] };
  // At 20°, half the first angle, half of its 5 kn remains.
  expect([0, 20, 40].map((twa) => polarSpeed(polar, twa, 10))).toEqual([0, 2.5, 5]);
});

test('beyond the last angle of a table the boat makes good no more than at that angle', () => {
  // A First 36.7 in 10 kn of wind: her certificate gives 5.56 kn made good to leeward.
  const polar = { name: '', tws: [10], twa: [90, 150], speeds: [[7.35], [6.42]] };
  // Dead downwind all speed is made good, so the result is 6.42 · cos 30° = 5.56 kn, less than the
  // 6.42 kn sailed at 150°.
  expect(polarSpeed(polar, 180, 10)).toBeCloseTo(5.56);
});

/**
 * Both axes descend and the speeds mix a decimal comma with a decimal point. Sorting an axis must
 * move its speeds along: 6.2 belongs to 90° and 10 kn, although it comes first in its row.
 */
const grid = 'TWA\\TWS;10;6\n90;6,2;4.5\n45;5;3';

// In the pairs format a line holds a wind speed, then angles with their speeds. Lines may list
// different angles; the table gets all of them, and each wind's missing speeds come from its own
// curve. In 6 kn of wind, 60° lies 20/50 of the way from 40° to 90°, so the speed is 3 + 2 · 0.4 =
// 3.8 kn. The first line of the grid without a corner cell could also pass for wind 0 with the
// pairs 6 8 and 10 12, but must be read as wind speeds.
test.each([
  {
    what: 'a grid whose axes fall, with a decimal comma',
    text: grid,
    tws: [6, 10],
    twa: [45, 90],
    speeds: [
      [3, 5],
      [4.5, 6.2],
    ],
  },
  {
    what: 'a grid with a separator at the end of each line',
    text: 'twa,6,8,\n45,3,4,\n90,5,6,',
    tws: [6, 8],
    twa: [45, 90],
    speeds: [
      [3, 4],
      [5, 6],
    ],
  },
  {
    what: 'pairs for each wind',
    text: '! a comment\n6 40 3 90 5\n8 40 4 90 6\n10 60 5 90 7',
    tws: [6, 8, 10],
    twa: [40, 60, 90],
    speeds: [
      [3, 4, (5 * 40) / 60], // below the first angle the speed falls in proportion
      [3.8, 4.8, 5],
      [5, 6, 7],
    ],
  },
  {
    what: 'pairs that end at the best angle of each wind',
    text: '6 40 3 90 5 120 4\n8 40 4 90 6 180 4\n10 40 5 90 7 180 5',
    tws: [6, 8, 10],
    twa: [40, 90, 120, 180],
    speeds: [
      [3, 4, 5],
      [5, 6, 7],
      [4, 6 - 2 / 3, 7 - 2 / 3],
      [2, 4, 5], // beyond the last angle the boat makes good the same speed
    ],
  },
  {
    what: 'a column without a wind speed',
    text: 'twa;6;;10\n45;3;4;5\n90;5;6;7',
    tws: [6, 10],
    twa: [45, 90],
    speeds: [
      [3, 5],
      [5, 7],
    ],
  },
  {
    what: 'decimal commas in quotes',
    text: '# from a spreadsheet\ntwa,"6","8"\n45,"3,5",4\n90,5,"6,5"',
    tws: [6, 8],
    twa: [45, 90],
    speeds: [
      [3.5, 4],
      [5, 6.5],
    ],
  },
  {
    what: 'two winds below a comment',
    text: '! my boat\n6 45 3 90 5\n12 45 5 90 7',
    tws: [6, 12],
    twa: [45, 90],
    speeds: [
      [3, 5],
      [5, 7],
    ],
  },
  {
    what: 'a grid of many winds without a corner cell',
    text: '0 6 8 10 12\n45 3 4 5 6\n90 5 6 7 8',
    tws: [6, 8, 10, 12],
    twa: [45, 90],
    speeds: [
      [3, 4, 5, 6],
      [5, 6, 7, 8],
    ],
  },
])('a polar file with $what is read', ({ text, tws, twa, speeds }) => {
  const polar = importPolarText(text, 'Boat');
  expect(polar).toMatchObject({ name: 'Boat', tws, twa });
  for (const [i, row] of speeds.entries()) {
    // Cells are compared one by one with a tolerance, because interpolated speeds such as 5 · 40 /
    // 60 aren't exact in floating point.
    for (const [j, speed] of row.entries()) expect(polar?.speeds[i]?.[j]).toBeCloseTo(speed, 6);
  }
});

// A finding names either an axis value, with `about` and `value`, or a single cell, with its
// speed, angle and wind. With the decimal point lost everywhere, the highest speed, 74, is the one
// reported.
test.each([
  { what: 'decimal commas between blanks', text: 'TWA 6 8\n45 5,2 6,1\n150 6,3 7,4', expected: null },
  { what: 'no speeds for running', text: 'TWA 6 8\n45 5 6\n90 6 7', expected: { about: 'ends', value: 90 } },
  {
    what: 'a lost decimal point',
    text: 'TWA 6 8\n45 52 61\n90 63 74',
    expected: { speed: 74, angle: 90, wind: 8 },
  },
  {
    what: 'a speed straight into the wind',
    text: 'TWA;6;8\n0;0;4\n90;5;6',
    expected: { speed: 4, angle: 0, wind: 8 },
  },
  {
    what: 'an angle beyond the stern',
    text: 'TWA;6;8\n45;5;6\n270;5;6',
    expected: { about: 'angle', value: 270 },
  },
])('the implausible value in a polar with $what: $expected', ({ text, expected }) => {
  const implausible = implausibleValueIn(withGapsFilled(importPolarText(text) as PolarDraft) as Polar);
  if (expected) expect(implausible).toMatchObject(expected);
  else expect(implausible).toBeNull();
});

// `gap` holds the angle and the wind speed of the missing cell. A 0 counts as missing only if a
// smaller angle has a speed in the same wind: 0 at 44° is a gap because 42° has 4 kn, but 0 at 42°
// in 6 kn of wind is kept. The filled speeds are rounded to two decimals, as in 4 + 2 · 2/48 =
// 4.08.
test.each([
  {
    where: 'between two commas',
    text: 'twa,6,8,10\n45,3,,5\n90,5,6,7',
    speeds: [
      [3, 4, 5],
      [5, 6, 7],
    ],
    gap: [45, 8],
  },
  {
    where: 'at the end of a row',
    text: 'twa\t6\t8\n45\t3\t4\n90\t5\t',
    speeds: [
      [3, 4],
      [5, 6.67], // a third more, as at 45°
    ],
    gap: [90, 8],
  },
  {
    where: 'written as 0',
    text: 'twa;6;8\n42;0;4\n44;3;0\n90;5;6',
    speeds: [
      [0, 4],
      [3, 4.08], // interpolated between 42° and 90°
      [5, 6],
    ],
    gap: [44, 8],
  },
  {
    where: 'straight into the wind',
    text: ';6;8\n0;;0\n90;5;6',
    speeds: [
      [0, 0],
      [5, 6],
    ],
    gap: [0, 6],
  },
])('a missing speed $where stays a gap, and can be filled', ({ text, speeds, gap }) => {
  const draft = importPolarText(text) as PolarDraft;
  // Requires exactly one gap, so a legitimate 0 that is taken for a missing speed fails here too.
  expect(gapsIn(draft)).toEqual([{ twa: gap[0], tws: gap[1] }]);
  expect(withGapsFilled(draft)?.speeds).toEqual(speeds);
});

test('in aligned columns a short row loses all its speeds, because it is unknown which one is missing', () => {
  // With separators an empty field shows its place. With blanks, the 5 could belong to 8 or 10 kn,
  // and a guess would put a wrong speed into the table.
  expect(importPolarText('twa  6  8  10\n45   3     5\n90   5  6  7')?.speeds[0]).toEqual([null, null, null]);
});

test('a new row or column gets the speeds that the table gives there, and no angle is duplicated', () => {
  const wind = withAnotherWind(cruiser);
  expect(wind.tws.at(-1)).toBe(35);
  // Beyond the last wind speed a lookup uses the last column, so the added column equals it.
  expect(wind.speeds.map((row) => row.at(-1))).toEqual(cruiser.speeds.map((row) => row.at(-1)));
  const angle = withAnotherAngle(cruiser);
  // The new angle goes between 0° and 30°, not at the end, which keeps the axis ascending as
  // lookups require.
  expect(angle.twa).toEqual([0, 15, ...cruiser.twa.slice(1)]);
  expect(angle.speeds[1]?.[0]).toBeCloseTo(0.8); // half the speed at 30°, rounded
  expect(duplicateIn(angle.twa)).toBeUndefined();
});

test('a text that isn’t a polar returns null', () => {
  expect(importPolarText('Dear sailor,\nno speeds here')).toBeNull();
});

test('waves from ahead cost an eighth of the speed at 2 m, and never more than half', () => {
  expect(waveSpeedFactorModel(2, 8, 0)).toBeCloseTo(0.8753, 3);
  // The comparison is exact because the factor stops at the limit itself.
  expect(waveSpeedFactorModel(10, 8, 0)).toBe(0.5);
  // Waves from abeam cost less.
  const table = createWaveDeratingTable();
  // At 270° the waves come from abeam on the other side. The boat loses 8.7 % here, against 12.5 %
  // from ahead.
  expect(interpolateWaveDerating(table, { hs: 2, tp: 9, relativeDir: 270 })).toBeCloseTo(0.9127, 3);
});
