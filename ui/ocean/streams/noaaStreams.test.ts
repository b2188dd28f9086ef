/*
 * Runs `streamBetweenExtremes` on short hand-made lists of slacks and maxima, with hours counted
 * from time zero, and checks the half-hourly rates, their directions and the times that get no
 * value.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { streamBetweenExtremes } from './noaaStreams';

test('between slack and maximum the stream follows a sine; before the first and from the last of them on it is unknown', () => {
  const extreme = (hour: number, speed: number, direction: number) => ({
    time: hour * HOUR_MS,
    speed,
    direction,
  });
  const extremes = [extreme(1, 0, 0), extreme(4, 3, 45), extreme(7, 0, 0), extreme(10, 2, 225)];
  const stream = streamBetweenExtremes(extremes, 0, 11 * HOUR_MS);
  // There is a value every half hour. At hour 10 there is no next slack to interpolate to.
  expect([stream[0]?.time, stream.at(-1)?.time]).toEqual([HOUR_MS, 9.5 * HOUR_MS]);
  const streamAtHour = (hour: number) => stream.find(({ time }) => time === hour * HOUR_MS);
  // A third of the way from slack to maximum: 3 × sin(30°) = 1.5 knots, with the direction of the
  // maximum, not the slack's 0.
  expect(streamAtHour(2)).toEqual({ time: 2 * HOUR_MS, speed: expect.closeTo(1.5), direction: 45 });
  expect(streamAtHour(4)?.speed).toBe(3);
  expect(streamAtHour(6)).toEqual({ time: 6 * HOUR_MS, speed: expect.closeTo(1.5), direction: 45 });
  expect(streamAtHour(8)).toEqual({ time: 8 * HOUR_MS, speed: expect.closeTo(1), direction: 225 });
});

test('between two slacks without a maximum the stream is unknown, not zero', () => {
  // Values of zero between these two would pass for six hours of slack water.
  const slacks = [0, 6].map((hour) => ({ time: hour * HOUR_MS, speed: 0, direction: Number.NaN }));
  expect(streamBetweenExtremes(slacks, 0, 6 * HOUR_MS)).toEqual([]);
});
