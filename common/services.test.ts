/*
 * Merges one change to the tile service at a time into the shipped configuration and checks
 * whether tiles may then be downloaded ahead.
 */
import { expect, test } from 'vitest';
import shipped from '../config/services.json';
import { withOverrides } from './services';

const ownTiles = 'https://tiles.boat.example/{z}/{x}/{y}.png';

test.each([
  ['the sailor’s own tile server', { url: ownTiles }, true],
  [
    'the sailor’s own tile server, configured without downloads',
    { url: ownTiles, downloadAhead: false },
    false,
  ],
  [
    'the public server, whose terms forbid it, with another referer',
    { referer: 'https://boat.example/' },
    false,
  ],
])('tiles may be downloaded ahead from %s: %o %s', (_, osmTiles, isAllowed) => {
  // An explicit `false` wins over a new address because the entry's fields are spread last.
  expect(withOverrides(shipped, { osmTiles }).osmTiles.downloadAhead).toBe(isAllowed);
});
