/*
 * Feeds the position parser with notations it must read and texts it must refuse, then checks how
 * a position is written. Accepted texts are compared in decimal degrees, refused ones must give
 * null.
 */
import { expect, test } from 'vitest';
import { hemisphereTexts } from '../i18n/format';
import { parseCoordinatePair } from './coordinates';

// Minutes are sixtieths: 41°30.05′ is 41 + 30.05 / 60 = 41.500833. In "-0 30" the sign must come
// from the text, as the number zero would lose it, and "S -12 30" must not be negated twice.
test.each([
  ['41°30.05′N / 09°16.36′E', 41.500833, 9.272667],
  ['41°30,05′N / 09°16,36′E', 41.500833, 9.272667],
  ['22°16,5’S 166°26,4’E', -22.275, 166.44],
  ["22°16'S 166°26,4'E", -22.266667, 166.44],
  ['41 30.05 N, 9 16.36 E', 41.500833, 9.272667],
  ["N41°30.05' E9°16.36'", 41.500833, 9.272667],
  ['41°30′03″N 9°16′21.6″E', 41.500833, 9.272667],
  ['43.5 -5.25', 43.5, -5.25],
  ['-5.25 43.5', -5.25, 43.5],
  ['5 W, 43 N', 43, -5],
  ['43 30 S, 5 E', -43.5, 5],
  ['-12 30, 5', -12.5, 5],
  ['S -12 30, 5', -12.5, 5],
  ['-0 30, 5', -0.5, 5],
  ['N43 W5', 43, -5],
  ['N 43, W 5', 43, -5],
  ['N 43 W 5', 43, -5],
  ["N 38° 31,8' W 28° 37,5'", 38.53, -28.625],
  ["38°31,8'N 28°37,5'O", 38.53, -28.625], // O for "ouest", west
  ['38-31.8N 028-37.5W', 38.53, -28.625],
  ['3831.8N 02837.5W', 38.53, -28.625],
  ['38.53N28.625W', 38.53, -28.625],
  ['O 28,625 N 38,53', 38.53, -28.625],
  ['48,39; -4,49', 48.39, -4.49],
  ['S 33 51.5 E 151 12.6', -33.858333, 151.21],
])('"%s" is %d, %d', (text, lat, lng) => {
  const position = parseCoordinatePair(text);
  expect(position?.lat).toBeCloseTo(lat, 5);
  expect(position?.lng).toBeCloseTo(lng, 5);
});

// "9531N" is read as 95°31′, beyond the pole, and "38 75 N" has too many minutes. The last text
// must be refused for its length before any pattern runs on its spaces.
test.each([
  '95, 10',
  '10, 200',
  '43.5',
  '1, 2, 3',
  'abc / 5',
  '1, 2 / 3',
  '43.5-5.25',
  'N 43 N 5',
  '38 75 N 28 W',
  '9531N 02837W',
  '',
  ' , ',
  `43${' '.repeat(100_000)}5`,
])('"%s" is no position', (text) => expect(parseCoordinatePair(text)).toBeNull());

test('a position is written with the letters of its hemispheres', () => {
  // Zero counts as east.
  expect(hemisphereTexts({ lat: -12.345678, lng: 0 })).toEqual({ lat: '12.34568S', lng: '0.00000E' });
});
