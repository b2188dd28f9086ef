import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { streamBetweenTurns } from './noaaStreams';

test('between slack and its strongest the stream grows as a sine; beyond the known turns it is unknown', () => {
  const turn = (hour: number, speed: number, direction: number) => ({
    time: hour * HOUR_MS,
    speed,
    direction,
  });
  const turns = [turn(1, 0, 0), turn(4, 3, 45), turn(7, 0, 0), turn(10, 2, 225)];
  const stream = streamBetweenTurns(turns, 0, 11 * HOUR_MS);
  expect([stream[0]?.time, stream.at(-1)?.time]).toEqual([HOUR_MS, 9.5 * HOUR_MS]);
  const at = (hour: number) => stream.find(({ time }) => time === hour * HOUR_MS);
  expect(at(2)).toEqual({ time: 2 * HOUR_MS, speed: expect.closeTo(1.5), direction: 45 });
  expect(at(4)?.speed).toBe(3);
  expect(at(6)).toEqual({ time: 6 * HOUR_MS, speed: expect.closeTo(1.5), direction: 45 });
  expect(at(8)).toEqual({ time: 8 * HOUR_MS, speed: expect.closeTo(1), direction: 225 });
});

test('between two slacks without their strongest moment the stream is unknown, not still', () => {
  const slacks = [0, 6].map((hour) => ({ time: hour * HOUR_MS, speed: 0, direction: Number.NaN }));
  expect(streamBetweenTurns(slacks, 0, 6 * HOUR_MS)).toEqual([]);
});
