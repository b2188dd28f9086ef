import { expect, test } from 'vitest';
import { heightInStream } from './heightInStream';

test.each([
  { why: 'a long swell rises by half', height: 3.5, period: 13, streamKn: 5.6, towardsDeg: 270, m: 5.2 },
  {
    why: 'a steep sea rises until it breaks',
    height: 3.5,
    period: 7.3,
    streamKn: 5.6,
    towardsDeg: 270,
    m: 5.3,
  },
  {
    why: 'a short chop breaks before it is high',
    height: 1.5,
    period: 5,
    streamKn: 6,
    towardsDeg: 270,
    m: 2.4,
  },
  { why: 'a stream that goes with the sea', height: 3.5, period: 8, streamKn: 6, towardsDeg: 90, m: 3.5 },
  { why: 'a stream across', height: 3.5, period: 8, streamKn: 6, towardsDeg: 180, m: 3.5 },
  { why: 'an unknown period', height: 3.5, period: undefined, streamKn: 6, towardsDeg: 270, m: 3.5 },
])('$why: $height m every $period s become $m m', ({ height, period, streamKn, towardsDeg, m }) => {
  const waves = { height, direction: 270, ...(period && { period }) };
  expect(heightInStream(waves, { velocity: streamKn, direction: towardsDeg })).toBeCloseTo(m, 0);
});

test('wind waves against the stream rise, while a swell that runs with it stays', () => {
  const swell = { swellHeight: 2, swellPeriod: 13, swellDirection: 90 };
  const windWaves = { windWaveHeight: 3.5, windWavePeriod: 7.3, windWaveDirection: 270 };
  const sea = { height: 4, direction: 90, period: 13, ...swell, ...windWaves };
  expect(heightInStream(sea, { velocity: 5.6, direction: 270 })).toBeCloseTo(Math.hypot(5.3, 2), 0);
});
