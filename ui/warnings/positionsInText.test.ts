/*
 * Pins down which coordinates are read from warning texts and which of them form areas. The first
 * table tests positionsInText alone; the other tests go through areasAndPlaces, which builds on it
 * and sorts the positions into areas and single places. Several texts add a decoy, such as a wind,
 * a buoy's number or a list of rigs, that must not change the result.
 */
import { expect, test } from 'vitest';
import { areasAndPlaces, positionsInText } from './positionsInText';

// Each row has a text and its positions as latitude and longitude, with south and west negative:
// 48-23.5N is 48 + 23.5 / 60 = 48.39167. In "BUOY 2 36 27.43 N" the 2 stays out, because the
// longitude has no seconds either.
test.each([
  ['WRECK IN 48-23.5N 004-30.2W.', [[48.39167, -4.50333]]],
  ['53-29.4N 004-11.7E', [[53.49, 4.195]]],
  ['BUOY 2 36 27.43 N - 030 34.37 E', [[36.45717, 30.57283]]],
  ['4830N 00500W', [[48.5, -5]]],
  ['4830.5N 00500.25W', [[48.50833, -5.00417]]],
  ['48-23-30N 004-30-12W', [[48.39167, -4.50333]]],
  ['47.5N 3.25W', [[47.5, -3.25]]],
  ['45.5n 003.25w', [[45.5, -3.25]]],
  ["36°27.5'S\n150°34.5'E", [[-36.45833, 150.575]]],
  ['51N 004-30W', [[51, -4.5]]],
  ['WRECK LAT 38-45.0N LONG 009-30.0W', [[38.75, -9.5]]],
  ['WRECK LAT: N38-45.0, LONG: W009-30.0', [[38.75, -9.5]]],
  ['38-45N AND 009-30W', [[38.75, -9.5]]],
  ['N 48-30 W 005-00', [[48.5, -5]]],
  ['BUOY 2 N 48-30.5 W 005-10.5.', [[48.50833, -5.175]]],
  [
    'N 48-00.0 W 005-00.0\nN 49°00.0 W 6°00.0',
    [
      [48, -5],
      [49, -6],
    ],
  ],
  [
    'N48.4512 W005.2345, N49.1000 W005.3000.',
    [
      [48.4512, -5.2345],
      [49.1, -5.3],
    ],
  ],
  [
    '1) 48-30N 005-00W 2) 48-31N 005-01W',
    [
      [48.5, -5],
      [48.51667, -5.01667],
    ],
  ],
  ['95-30N 005-00W 48-31N 005-02W', [[48.51667, -5.03333]]], // out of range
  ['48-75N 005-00W', []], // a degree has 60 minutes
  ['WRECK 54.50N 12.33E 10.50 M', [[54.5, 12.33]]],
  ['54-30.5N 12-20E 10-15 SEP', [[54.50833, 12.33333]]],
  ['5430N 1220E 12000 TONS', [[54.5, 12.33333]]],
  ['WIND FARM N54-30 E12-20, WIND S 10-15, W 15-20 KT', [[54.5, 12.33333]]],
  ['WIND N 5 W 4 LATER', []],
  ['WIND N 4-5, E 5-6. HIGH N 1020 E 1015.', []],
  ['FORCE 5 OR 6 NORTH OF 48N', []],
])('"%s" has the positions %j', (text, expected) => {
  // Minutes rarely give a finite decimal fraction, so both sides are compared at five decimals.
  const positions = positionsInText(text).map(({ lat, lng }) => [+lat.toFixed(5), +lng.toFixed(5)]);
  expect(positions).toEqual(expected);
});

test('positions are an area only if the text says that they bound one', () => {
  // "RIGS IN" can't stand between two corners, so it starts a new list. Its three positions would
  // be enough for an area, but nothing introduces them as one.
  const text = `FIRING IN AREAS BOUNDED BY LINES JOINING:
A. 50-00N 005-00W, 50-10N 005-00W, 50-10N 005-10W AND 50-00N 005-10W.
B. AREA BOUNDED BY 51-00N 005-00W 51-10N 005-00W 51-10N 005-10W
RIGS IN 52-00N 001-00E, 52-10N 001-00E AND 52-20N 001-30E`;
  const { areas, places } = areasAndPlaces(text);
  expect(areas.map(({ length }) => length)).toEqual([4, 3]);
  expect(places.map(({ lat }) => Math.floor(lat))).toEqual([52, 52, 52]);
});

const square = (lat: number) =>
  `${lat}-00N 005-00W, ${lat}-10N 005-00W, ${lat}-10N 005-10W, ${lat}-00N 005-10W`;

// A label starts a new area only if some labelled part has three or more positions. With one
// position under each of A to D, the letters count the corners of a single area. After "FROM
// 0800", B still counts as an area because it follows A.
test.each([
  { list: 'letters', text: `A. ${square(50)}. B. ${square(51)}.`, corners: [4, 4] },
  { list: 'numbers', text: `\n1) ${square(50)}\n2) ${square(51)}`, corners: [4, 4] },
  {
    list: 'letters with hours',
    text: `A. ${square(50)} FROM 0800. B. ${square(51)} FROM 0900.`,
    corners: [4, 4],
  },
  { list: 'letters, one a place', text: `A. ${square(50)}. B. 51-00N 005-00W.`, corners: [4] },
  {
    list: 'lettered corners',
    text: 'A. 50-00N 005-00W B. 50-10N 005-00W C. 50-10N 005-10W D. 50-00N 005-10W',
    corners: [4],
  },
  {
    list: 'letters, one with an unread corner',
    text: `A. ${square(50)}, N 49 W 5. B. ${square(51)}`,
    corners: [4],
  },
])('a list of areas with $list gives areas with $corners corners', ({ text, corners }) => {
  // The added square would show up as another 4 if it were taken for an area. Its label A doesn't
  // continue the list before it.
  const { areas } = areasAndPlaces(`GUNNERY IN AREAS BOUNDED BY: ${text}\n2. RIGS IN A. ${square(52)}`);
  expect(areas.map(({ length }) => length)).toEqual(corners);
});

test.each(['GUNNERY IN AREAS: A) ', 'MISSILE FIRING. DANGER AREAS. A. ', 'Tirs. Zones : A) '])(
  '"%s" introduces areas, as "bounded by" does',
  (heading) => {
    const { areas, places } = areasAndPlaces(`${heading}${square(50)} B) ${square(51)}`);
    expect([areas.length, places.length]).toEqual([2, 0]);
  },
);

test.each([
  'AREA BETWEEN 54-30N AND 54-40N, 001-00E AND 002-00E',
  'BETWEEN LATITUDES 54-30N AND 54-40N AND LONGITUDES 001-00E AND 002-00E',
])('"%s" is an area, not a place at its corner', (text) => {
  const { areas, places } = areasAndPlaces(`${text}. WRECK 50-00N 005-00W`);
  // The corners run around the box, so that its outline doesn't cross itself.
  expect(areas).toEqual([
    [
      { lat: 54.5, lng: 1 },
      { lat: 54.5, lng: 2 },
      { lat: 54 + 40 / 60, lng: 2 },
      { lat: 54 + 40 / 60, lng: 1 },
    ],
  ]);
  // Without blanking out the box first, "54-40N, 001-00E" would be read as a place too.
  expect(places).toMatchObject([{ lat: 50, lng: -5 }]);
});

test('an area with a corner that can’t be read is left out, because it would be drawn too small', () => {
  const area = (corner: string) =>
    areasAndPlaces(
      `AREA BOUNDED BY N 48-00 W 005-00, ${corner}, N 49-00 W 006-00, N 48-00 W 006-00. UNTIL 15 SEP`,
    );
  expect(area('N 49-00 W 005-00').areas.map(({ length }) => length)).toEqual([4]);
  // "N 49" has no minutes, unlike its longitude, so this corner isn't read. The three others would
  // still make a triangle; they are kept as places instead.
  const { areas, places } = area('N 49 W 005-00');
  expect(areas).toEqual([]);
  expect(places).toHaveLength(3);
});

// WRECK makes the match fail after 200 letters. If each letter could match in two ways, the search
// would try 2^200 combinations.
test('a text of single letters between two positions doesn’t stop the page', () => {
  const { places } = areasAndPlaces(`50-00N 005-00W ${'E '.repeat(200)}WRECK 50-10N 005-00W`);
  expect(places).toHaveLength(2);
});
