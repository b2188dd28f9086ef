/*
 * Tests the pure functions behind the chart layers, without a map or worker: merging charts,
 * attaching and describing lights, the appearance of marks, outlines at cell edges and seasons.
 * Small builders supply complete records, and each test overrides only the fields it is about.
 */
import { expect, test } from 'vitest';
import { edgesOf, outlineWithoutSeams } from '../../../common/cellSeams';
import type { ChartObjects, SeamarkRecord } from '../../../common/encObjects';
import { textsIn } from '../../core/i18n/texts';
import { mergeObjects } from './mergeObjects';
import { attachLights, seamarkLightDescription, signOf } from './seamark';
import { seasonText } from './season';

/**
 * All marks stand at the same position unless a test moves them. The tests of covered objects and
 * of attached lights rely on this.
 */
const mark = (id: string, cell: string, more: Partial<SeamarkRecord> = {}): SeamarkRecord => ({
  id,
  cell,
  lat: 25,
  lon: -80,
  type: 'buoy_lateral',
  ...more,
});

/**
 * Builds a closed ring, longitude first, whose last point repeats the first.
 */
const box = (west: number, south: number, east: number, north: number): [number, number][] => [
  [west, south],
  [east, south],
  [east, north],
  [west, north],
  [west, south],
];

/**
 * The empty coverage keeps this cell from covering anything. Because more is spread last, a list
 * of cells in it replaces the default one entirely.
 */
const chart = (cell: string, date: string, more: Partial<ChartObjects>): ChartObjects => ({
  cells: [{ name: cell, date, scale: 12_000, agency: 'US', coverage: [] }],
  seamarks: [],
  wrecks: [],
  regulatedAreas: [],
  portFeatures: [],
  ...more,
});

test('a buoy that is in two charts is returned once, and one that a newer edition no longer has is left out', () => {
  // The newest date of US5AAAAA is 2024-01-01, so the first chart loses its cell, and with it both
  // marks. The second chart then supplies "kept". The third has the same id, which is the whole
  // key of a point, so only its "other" is added.
  const { seamarks, cells } = mergeObjects([
    chart('US5AAAAA', '2023-01-01', { seamarks: [mark('kept', 'US5AAAAA'), mark('removed', 'US5AAAAA')] }),
    chart('US5AAAAA', '2024-01-01', { seamarks: [mark('kept', 'US5AAAAA')] }),
    chart('US4BBBBB', '2020-01-01', { seamarks: [mark('kept', 'US4BBBBB'), mark('other', 'US4BBBBB')] }),
  ]);
  expect(seamarks.map(({ id, cell }) => `${id} ${cell}`)).toEqual(['kept US5AAAAA', 'other US4BBBBB']);
  expect(cells.map(({ name, date }) => `${name} ${date}`)).toEqual([
    'US5AAAAA 2024-01-01',
    'US4BBBBB 2020-01-01',
  ]);
});

test('an object of a coarse cell is left out if all of it lies within a finer cell of another chart', () => {
  const cell = (name: string, scale: number, ...area: [number, number, number, number]) => ({
    name,
    scale,
    date: '2024',
    agency: 'US',
    coverage: [[box(...area)]],
  });
  // The position lies within the fine cell for both bans, so only their rings can make the
  // difference.
  const ban = (id: string, ring: [number, number][]) => ({
    id,
    cell: 'US3COARS',
    lat: 25,
    lon: -80,
    s57: 'RESARE',
    labelEn: '',
    labelFr: '',
    geom: 'polygon' as const,
    coords: [ring],
  });
  const fine = chart('', '', {
    cells: [cell('US5FINE', 12_000, -80.5, 24.5, -79.5, 25.5)],
    seamarks: [mark('moved', 'US5FINE')],
  });
  // "where it was" lies at -80, inside the fine cell's -80.5 to -79.5, while "offshore" at -75 is
  // outside. "reaching beyond" has corners at -85, so it isn't wholly covered and stays.
  const coarse = chart('', '', {
    cells: [cell('US3COARS', 180_000, -90, 20, -70, 30)],
    seamarks: [mark('where it was', 'US3COARS'), mark('offshore', 'US3COARS', { lon: -75 })],
    regulatedAreas: [
      ban('drawn roughly', box(-80.2, 24.8, -80.1, 24.9)),
      ban('reaching beyond', box(-85, 24.8, -80.1, 24.9)),
    ],
  });
  // Both orders must give the same objects, because the finer cell takes precedence, not the first
  // chart.
  for (const charts of [
    [fine, coarse],
    [coarse, fine],
  ]) {
    const { seamarks, regulatedAreas } = mergeObjects(charts);
    expect(seamarks.map(({ id }) => id).sort()).toEqual(['moved', 'offshore']);
    expect(regulatedAreas.map(({ id }) => id)).toEqual(['reaching beyond']);
  }
});

test('an area that crosses two cells has a piece in each', () => {
  const piece = (cell: string) => ({
    id: 'ban',
    cell,
    lat: 25,
    lon: -80,
    s57: 'RESARE',
    labelEn: '',
    labelFr: '',
    geom: 'polygon' as const,
    coords: [],
  });
  // Even an empty coords counts as present, so the key includes the cell: "ban US5AAAAA" and "ban
  // US5BBBBB". Passing each chart twice gives four pieces, of which two remain.
  const charts = ['US5AAAAA', 'US5BBBBB'].map((cell) =>
    chart(cell, '2024', { regulatedAreas: [piece(cell)] }),
  );
  expect(mergeObjects([...charts, ...charts]).regulatedAreas).toHaveLength(2);
});

test('all lights at one position are attached to the beacon that stands there', () => {
  // The separate light comes before the beacon in the list, so attaching mustn't depend on the
  // order. The beacon's own light is expected first.
  const [beacon, ...otherMarks] = attachLights([
    mark('red', 'A', {
      type: 'light',
      litchr: 2,
      siggrp: '(2)',
      colour: '3',
      sigper: 6,
      sectr1: 45,
      sectr2: 90,
    }),
    mark('beacon', 'A', {
      type: 'beacon_lateral',
      light: { litchr: 1, colour: '1', siggrp: '(1)', valnmr: 3.5 },
    }),
  ]);
  expect(otherMarks).toEqual([]);
  expect(beacon?.lights.map((light) => seamarkLightDescription(light, textsIn('en')))).toEqual([
    'fixed white 3.5M',
    'flashing (2) red 6s from 45° to 90°',
  ]);
});

// Codes add words only where they matter: exclit 2 with status "1,11" adds two, exclit 4 with
// status "1" none.
test.each([
  [{ litchr: 12, siggrp: '(A)', colour: '1', sigper: 10 }, 'morse (A) white 10s'],
  [{ litchr: 1, colour: '1', litvis: '7', sectr1: 90, sectr2: 180 }, 'fixed white obscured from 90° to 180°'],
  [{ litchr: 7, colour: '3', exclit: 2, status: '1,11' }, 'isophase red daytime extinguished'],
  [{ litchr: 7, colour: '3', exclit: 4, status: '1' }, 'isophase red'], // only lit at night, as usual
])('a light of %j is described as "%s"', (light, description) => {
  expect(seamarkLightDescription(light, textsIn('en'))).toBe(description);
});

// The side follows from catlam and not from the colour: catlam 2 is starboard in both red and
// green. The west cardinal's record has no colours, so they must come from its quadrant.
test.each([
  {
    why: 'red to starboard, as in the Americas',
    record: { catlam: 2, colour: '3' },
    sign: { hand: 'starboard', colours: ['3'] },
  },
  {
    why: 'green to starboard, as in Europe',
    record: { catlam: 2, colour: '4' },
    sign: { hand: 'starboard', colours: ['4'] },
  },
  {
    why: 'a starboard mark where the preferred channel is to port',
    record: { catlam: 4, colour: '4,3,4' },
    sign: { hand: 'starboard', colours: ['4', '3', '4'] },
  },
  {
    why: 'an unknown side and colour aren’t guessed',
    record: {},
    sign: { hand: undefined, colours: [] },
  },
  {
    why: 'a west cardinal',
    record: { type: 'buoy_cardinal', catcam: 4 },
    sign: { quadrant: 'W', colours: ['6', '2', '6'] },
  },
  {
    why: 'a cardinal mark of unknown quadrant, whose colours are unknown too',
    record: { type: 'buoy_cardinal' },
    sign: { quadrant: undefined, colours: [] },
  },
] as const)('the appearance of a mark: $why', ({ record, sign }) => {
  expect(signOf({ ...mark('a', 'A', record), lights: [] })).toMatchObject(sign);
});

test('an area isn’t outlined along the edge of its cell', () => {
  const cell = { coverage: [[box(0, 0, 1, 1)]] };
  // The side from [1, 0.2] to [1, 0.4] runs along the cell's edge and is dropped, which splits the
  // ring into two open paths.
  expect(outlineWithoutSeams([box(0.5, 0.2, 1, 0.4)], edgesOf([cell]))).toEqual([
    [
      [0.5, 0.2],
      [1, 0.2],
    ],
    [
      [1, 0.4],
      [0.5, 0.4],
      [0.5, 0.2],
    ],
  ]);
  // This area ends at 0.9 and touches no edge, so null says that there is nothing to cut out.
  expect(outlineWithoutSeams([box(0.5, 0.2, 0.9, 0.4)], edgesOf([cell]))).toBeNull();
});

// A date without a year starts with two hyphens, and an open start keeps its ellipsis.
test.each([
  ['--0615 → --1015', '15 Jun → 15 Oct'],
  ['… → 20241015', '… → 15 Oct 2024'],
])('the season %s is formatted as "%s"', (season, formatted) => {
  expect(seasonText(season)).toBe(formatted);
});
