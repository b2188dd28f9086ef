import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { hourFromHighWater } from './useHighWaters';

const TIDE_H = 12.4;

test.each([
  { after: 0.4, hour: 0 },
  { after: 4.6, hour: 5 },
  { after: 6.15, hour: 6 },
  { after: 6.7, hour: -6 }, // before the next high water
  { after: 12.1, hour: 0 },
  { after: -8, hour: null }, // belongs to an earlier tide, which is unknown
])('$after hours after high water count as hour $hour of the tidal-stream atlas', ({ after, hour }) => {
  expect(hourFromHighWater(after * HOUR_MS, [0, TIDE_H * HOUR_MS])).toBe(hour);
});
