import { expect, test } from 'vitest';
import { streamOfTide } from './atlas';

const table = (rate: number, direction: number) =>
  Array.from({ length: 13 }, () => [rate, direction] as const);

test.each([
  { why: 'at mean springs', strength: 1, velocity: 3 },
  { why: 'at mean neaps', strength: 0.46, velocity: 1 },
  { why: 'between them', strength: 0.73, velocity: 2 },
  { why: 'at the year’s largest tide', strength: 1.27, velocity: 4 },
  { why: 'at its smallest', strength: 0.2, velocity: 1 },
])('$why the stream runs $velocity knots', ({ strength, velocity }) => {
  const stream = streamOfTide({ ve: table(3, 210), me: table(1, 210) }, -6, strength);
  expect(stream?.velocity).toBeCloseTo(velocity);
  expect(stream?.direction).toBeCloseTo(210);
});
