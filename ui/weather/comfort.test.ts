import { expect, test } from 'vitest';
import { comfortIndexOf, comfortScoreOf } from './comfort';
import type { WaveState } from './passage/weatherGrid';

const calm: WaveState = { height: 1, period: 9 };
const hour = (windKn: number, sea: WaveState | null, gustKn: number | null = null) => ({
  wind: { value: { speed: windKn, direction: 270, gust: gustKn }, source: 'file' as const, fetchedAt: 0 },
  sea: sea && { value: sea, source: 'forecast' as const, fetchedAt: 0 },
});

test.each([
  { why: 'a breeze leaves it to the sea', weather: hour(20, calm, 26), score: 90, index: 8.7 },
  { why: 'a gale is poor in the calmest sea', weather: hour(34, calm), score: 28, index: 2.8 },
  { why: 'so are its gusts', weather: hour(20, calm, 44.2), score: 28, index: 2.8 },
  { why: 'the waves of a gale are worse', weather: hour(34, { height: 6, period: 9 }), score: 0, index: 1 },
  { why: 'a gale is poor in an unknown sea', weather: hour(34, null), score: 28, index: null },
  { why: 'an unknown sea in a breeze is unknown', weather: hour(20, null), score: null, index: null },
  { why: 'so are waves without a period', weather: hour(20, { height: 1 }), score: null, index: 8.7 },
])('comfort: $why', ({ weather, score, index }) => {
  expect(comfortScoreOf(weather)).toBe(score);
  expect(comfortIndexOf(weather)?.index ?? null).toBe(index);
});
