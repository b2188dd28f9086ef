/*
 * Checks which side of a boundary belongs to a wind force or sea state.
 */
import { expect, test } from 'vitest';
import { lookUp } from './texts';
import { beaufort, seaName, seaState } from './weatherNames';

test('a Beaufort force includes its lowest speed', () => {
  expect([beaufort(0.99).force, beaufort(33.9).force, beaufort(34).force]).toEqual([0, 7, 8]);
});

test.each([
  [0, 0, 'Calm (glassy) sea'],
  [0.3, 2, 'Smooth sea'],
  [0.8, 3, 'Slight sea'],
  [4, 5, 'Rough sea'], // a state includes its greatest height
  [4.1, 6, 'Very rough sea'],
  [15, 9, 'Phenomenal sea'],
])('a sea of %d m has state %d, "%s"', (heightM, state, name) => {
  // The first state whose limit isn't below the height is chosen: 4 gives 5, but 4.1 gives 6.
  expect(seaState(heightM).state).toBe(state);
  expect(lookUp(seaName(heightM), 'en')).toBe(name);
});
