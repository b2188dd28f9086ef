import { expect, test } from 'vitest';
import shipped from '../config/services.json';
import { withOverrides } from './services';

const own = 'https://tiles.boat.example/{z}/{x}/{y}.png';

test.each([
  ['a tile server of one’s own', { url: own }, true],
  ['one whose entry forbids it', { url: own, downloadAhead: false }, false],
  ['the public one, whatever else its entry says', { referer: 'https://boat.example/' }, false],
])('%s may be asked ahead: %o %s', (_, osmTiles, isAllowed) => {
  expect(withOverrides(shipped, { osmTiles }).osmTiles.downloadAhead).toBe(isAllowed);
});
