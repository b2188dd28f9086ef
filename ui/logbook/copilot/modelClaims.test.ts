import { expect, test } from 'vitest';
import { claimsThatAllIsWell } from './modelClaims';

test.each([
  ['Conditions nominal. Maintain course.', true],
  ['The conditions look good for the night.', true],
  ['Les conditions restent favorables.', true],
  ['All clear, no concerns.', true],
  ['Aucun danger devant.', true],
  ['The battery voltage is normal. Watch the sky: the pressure is unknown.', false],
  ['Réduisez la toile avant la nuit.', false],
])('"%s" calls conditions good: %s', (text, expected) => {
  expect(claimsThatAllIsWell(text)).toBe(expected);
});
