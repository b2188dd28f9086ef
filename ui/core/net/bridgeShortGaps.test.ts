/*
 * Checks which gaps in an hourly forecast are filled, with which values, and when the result is
 * marked as bridged.
 */
import { expect, test } from 'vitest';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import { bridgeShortGaps } from './bridgeShortGaps';

const time = Array.from({ length: 12 }, (_, hour) => utcText(Date.UTC(2026, 5, 1) + hour * HOUR_MS));
const gap = (hours: number) => Array.from({ length: hours }, () => null);

test('gaps of up to six hours are interpolated, longer ones and the ends stay null', () => {
  const { hourly, isBridged } = bridgeShortGaps({
    time,
    windspeed_10m: [null, 10, ...gap(5), 22, 22, 22, 22, null],
    winddirection_10m: [350, null, 10, ...gap(8), 90],
  });
  // From 10 to 22 in exactly six hours, the longest span allowed, gives steps of 2.
  expect(hourly.windspeed_10m).toEqual([null, 10, 12, 14, 16, 18, 20, 22, 22, 22, 22, null]);
  // Directions take the short way across north: halfway from 350 to 10 is 0, not 180. The second
  // gap spans nine hours and stays.
  expect(hourly.winddirection_10m).toEqual([350, 0, 10, ...gap(8), 90]);
  expect(isBridged).toBe(true);
});

test('the sailor is not told of interpolated clouds (`isBridged`), because safety does not depend on them', () => {
  const hourly = { time: time.slice(0, 3), cloudcover: [20, null, 40], windspeed_10m: [5, 5, 5] };
  expect(bridgeShortGaps(hourly)).toEqual({
    hourly: { ...hourly, cloudcover: [20, 30, 40] },
    isBridged: false,
  });
});
