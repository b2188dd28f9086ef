import { expect, test } from 'vitest';
import { missingForJudgement, windAgainstCurrentRisk } from './windAgainstCurrent';

// Severe: within 45° of dead against the current, from 15 knots of wind and 1 of current. Moderate: 60°, 12 and 0.7 knots.
test.each([
  { wind: [16, 0], current: [1.2, 0], risk: 'severe' },
  { wind: [16, 350], current: [1.2, 30], risk: 'severe' },
  { wind: [16, 0], current: [1.2, 50], risk: 'moderate' },
  { wind: [15, 0], current: [0.99, 0], risk: 'moderate' },
  { wind: [11.9, 0], current: [3, 0], risk: null },
  { wind: [30, 0], current: [3, 180], risk: null },
])('wind $wind (knots, from) and current $current (knots, towards): $risk', ({ wind, current, risk }) => {
  const [speed = 0, from = 0] = wind;
  const [velocity = 0, towards = 0] = current;
  expect(windAgainstCurrentRisk({ speed, direction: from }, { velocity, direction: towards })).toBe(risk);
});

const allKnown = {
  wind: 'ready',
  current: 'ready',
  races: 0,
  hasWindless: false,
  hasUnknown: false,
} as const;
test.each([
  { why: 'all is known', ...allKnown, lack: null },
  { why: 'the wind is unknown', ...allKnown, wind: 'nothing' as const, lack: 'noWind' },
  { why: 'the current is unknown', ...allKnown, current: 'nothing' as const, lack: 'noCurrent' },
  {
    why: 'the current is known only in tidal races',
    ...allKnown,
    current: 'nothing' as const,
    races: 2,
    lack: 'racesOnly',
  },
  {
    why: 'the current is still loading',
    ...allKnown,
    current: 'loading' as const,
    hasWindless: true,
    lack: null,
  },
  { why: 'some places have no wind', ...allKnown, hasWindless: true, lack: 'partly' },
  { why: 'the stream of a tidal race is unknown', ...allKnown, hasUnknown: true, lack: 'noRaces' },
])('reported as missing when $why: $lack', ({ why: _, lack, ...inputs }) => {
  expect(missingForJudgement(inputs)).toBe(lack);
});
