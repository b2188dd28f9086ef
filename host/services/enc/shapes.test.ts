/*
 * Checks how `partsOutside` splits and cuts a line of two parts, with and without a cover.
 */
import { expect, test } from 'vitest';
import { coverOf, partsOutside } from './shapes';

test('a multi-part line is split into single lines, without the part that another area covers', () => {
  const coordinates = [
    [
      [0, 0],
      [1, 0],
    ],
    [
      [2, 0],
      [4, 0],
    ],
  ];
  const east = coverOf([
    [
      [
        [3, -1],
        [5, -1],
        [5, 1],
        [3, 1],
        [3, -1],
      ],
    ],
  ]);
  const linesOutside = (...covers: (typeof east)[]) =>
    partsOutside({ type: 'MultiLineString', coordinates }, covers).map(
      (line) => 'coordinates' in line && line.coordinates,
    );
  // Even without covers the parts come back as separate lines.
  expect(linesOutside()).toEqual(coordinates);
  // The second part enters the square at x = 3, halfway from 2 to 4.
  expect(linesOutside(east)).toEqual([
    coordinates[0],
    [
      [2, 0],
      [3, 0],
    ],
  ]);
});
