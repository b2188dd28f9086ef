/*
 * Checks that missingShomReason tests the place and the length of the forecast, and copes with
 * longitudes beyond 180°.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { missingShomReason } from './currentPictures';

const BREST = { south: 47, west: -7, north: 49.5, east: -3 };

// 353 is -7 + 360. 144 hours exceed the forecast's 120.
test.each([
  { place: 'Brest now', view: BREST, hours: 0, reason: null },
  {
    place: 'Brest on a chart that was moved once round the world',
    view: { ...BREST, west: 353, east: 357 },
    hours: 0,
    reason: null,
  },
  { place: 'Brest in six days', view: BREST, hours: 144, reason: 'shomDays' },
  { place: 'Sicily', view: { south: 36, west: 12, north: 39, east: 16 }, hours: 0, reason: 'shomWaters' },
])(
  'the reason why SHOM has no images for $place, or null if it has some: $reason',
  ({ view, hours, reason }) => {
    // Now is 0, so the hours count from it.
    expect(missingShomReason(view, hours * HOUR_MS, 0)).toBe(reason);
  },
);
