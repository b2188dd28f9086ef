import { expect, test } from 'vitest';
import { windAgainstCurrentRisk } from './windAgainstCurrent';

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
