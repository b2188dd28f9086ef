import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { missingShomReason } from './currentPictures';

const BREST = { south: 47, west: -7, north: 49.5, east: -3 };

test.each([
  { why: 'Brest now', view: BREST, hours: 0, lack: null },
  {
    why: 'Brest on a chart that was moved once round the world',
    view: { ...BREST, west: 353, east: 357 },
    hours: 0,
    lack: null,
  },
  { why: 'Brest in six days', view: BREST, hours: 144, lack: 'shomDays' },
  { why: 'Sicily', view: { south: 36, west: 12, north: 39, east: 16 }, hours: 0, lack: 'shomWaters' },
])('the reason why SHOM has no picture for $why: $lack', ({ view, hours, lack }) => {
  expect(missingShomReason(view, hours * HOUR_MS, 0)).toBe(lack);
});
