/*
 * Checks how periods and the offices' tables are read, and which value wins when several sources
 * have the same index.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import {
  ClimateIndicesFile,
  ElNinoTable,
  monthsOf,
  NorthAtlanticTable,
  newestIndices,
} from './climateIndices';

/**
 * Takes `number` from 1 to 12 and counts from January of year 0: September 2026 is 12 * 2026 + 9 -
 * 1 = 24320.
 */
const month = (year: number, number: number) => 12 * year + number - 1;

// The two seasons across a new year show which year counts: DJF 2026 begins in December 2025, and
// NDJ 2025 ends in January 2026.
test.each([
  ['SON 2026', [month(2026, 9), month(2026, 11)]], // September, October, November
  ['DJF 2026', [month(2025, 12), month(2026, 2)]],
  ['NDJ 2025', [month(2025, 11), month(2026, 1)]],
  ['2026-11', [month(2026, 11), month(2026, 11)]],
  ['XYZ 2026', null],
  ['2026-13', null],
])('the months of "%s"', (period, months) => expect(monthsOf(period)).toEqual(months));

test('the last line of a table is read, and an error page in its place is refused', () => {
  // The heading is no match, as "SEAS" has four letters. `$` also matches before `\r`, so Windows
  // line ends do no harm.
  const table = ' SEAS  YR  ANOM\r\n ASO 2026  1.31\r\n SON 2026  1.42\r\n';
  expect(v.parse(ElNinoTable, table)).toEqual({ id: 'enso', value: 1.42, months: monthsOf('SON 2026') });
  const nao = v.parse(NorthAtlanticTable, ' 2026   10   0.71E+00\n 2026   11  -0.6500\n');
  expect(nao).toEqual({ id: 'nao', value: -0.65, months: monthsOf('2026-11') });
  expect(v.is(ElNinoTable, 'Service unavailable')).toBe(false);
  // The patterns allow only spaces and tabs between columns. With `\s` each attempt could run on
  // through all the following empty lines.
  expect(v.is(ElNinoTable, '\n'.repeat(200_000))).toBe(false); // without freezing the window
});

test('a value from a climate file of this installation is used only if it is newer than the service’s, and unknown values and other indices are left out', () => {
  // -99.9 and null fail the schema and are dropped, although their periods are the newest. AMO has
  // no id.
  const published = v.parse(ClimateIndicesFile, {
    indices: [
      { index: 'ENSO (ONI)', value: 0.1, period: 'FMA 2026' },
      { index: 'NAO', value: -1, period: '2026-12' },
      { index: 'AMO', value: 0.2, period: '2023-01' },
      { index: 'ENSO (ONI)', value: -99.9, period: 'NDJ 2026' },
      { index: 'NAO', value: null, period: '2027-01' },
    ],
  });
  // ENSO's SON ends after the published FMA, so 1.42 wins. NAO's published December is later than
  // the fetched November, so -1 stays.
  const fetched = [v.parse(ElNinoTable, 'SON 2026 1.42'), v.parse(NorthAtlanticTable, '2026 11 -0.65')];
  const newest = newestIndices([...published, ...fetched.flatMap((index) => index ?? [])]);
  expect(newest.map(({ id, value }) => [id, value])).toEqual([
    ['enso', 1.42],
    ['nao', -1],
  ]);
});
