/*
 * Checks that a single bad hour among 51 lowers the safety score of a whole route, and that the
 * departure verdict follows from that score.
 */
import { expect, test } from 'vitest';
import { routeSafetyScore, type ScoredWaves, type ScoredWind } from './scores';
import { departureVerdict } from './verdicts';

const calm: [ScoredWind, ScoredWaves] = [
  { speed: 12, gust: 15 },
  { height: 1, period: 9 },
];

// The worst hour caps the score of the whole route.
test.each([
  { hour: 'calm weather', wind: 12, gust: 15, wave: 1, safety: 100, verdict: 'GO' },
  { hour: 'strong wind', wind: 31, gust: 31, wave: 1, safety: 59, verdict: 'CAUTION' },
  { hour: 'a rough sea', wind: 12, gust: 15, wave: 3.5, safety: 59, verdict: 'CAUTION' },
  { hour: 'a storm', wind: 50, gust: 65, wave: 1, safety: 29, verdict: 'WAIT' },
  { hour: 'a gale and its sea', wind: 38, gust: 50, wave: 4.5, safety: 10, verdict: 'WAIT' },
  {
    hour: 'a wind beyond all limits',
    wind: 60,
    gust: 80,
    wave: 1,
    safety: 19,
    verdict: 'WAIT',
  },
])(
  '50 calm hours and one with $hour have a safety score of $safety: $verdict',
  ({ wind, gust, wave, ...expected }) => {
    const hours = [
      ...Array(50).fill(calm),
      [
        { speed: wind, gust },
        { height: wave, period: 9 },
      ],
    ];
    // The tenth percentile is the score at index 5 of the 51 sorted ones, which is a calm hour's
    // 100. A lower result can therefore come only from the cap that `cappedSafety` applies for the
    // worst hour.
    const safety = routeSafetyScore(
      hours.map(([winds]) => winds),
      hours.map(([, waves]) => waves),
    );
    expect(safety).toBe(expected.safety);
    expect(departureVerdict(safety, 0, 0)).toBe(expected.verdict);
  },
);
