import { expect, test } from 'vitest';
import { streamOfTide } from './atlas';

/** The same stream at each of the 13 hours around high water. */
const hourlyStreams = (rate: number, direction: number) =>
  Array.from({ length: 13 }, () => [rate, direction] as const);

test.each([
  { tide: 'a mean spring tide', strength: 1, velocity: 3 },
  { tide: 'a mean neap tide', strength: 0.46, velocity: 1 },
  { tide: 'a tide between springs and neaps', strength: 0.73, velocity: 2 },
  { tide: 'the year’s largest tide', strength: 1.27, velocity: 4 },
  { tide: 'the year’s smallest tide, as at neaps,', strength: 0.2, velocity: 1 },
])('at $tide the stream runs at $velocity knots', ({ strength, velocity }) => {
  // `ve` and `me` are the streams at springs and neaps, in French "vives-eaux" and "mortes-eaux".
  const stream = streamOfTide({ ve: hourlyStreams(3, 210), me: hourlyStreams(1, 210) }, -6, strength);
  expect(stream?.velocity).toBeCloseTo(velocity);
  expect(stream?.direction).toBeCloseTo(210);
});
