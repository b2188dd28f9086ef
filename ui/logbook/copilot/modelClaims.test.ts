/*
 * Checks that `carefulWords` cuts praise of the conditions unless the rules find them nominal,
 * cuts denials of danger and leave to sleep in either case, and lets advice through unchanged.
 */
import { expect, test } from 'vitest';
import { carefulWords } from './modelClaims';

test.each([
  'Conditions nominal.',
  'The conditions look good for the night.',
  'Everything seems fine.',
  'Smooth sailing ahead!',
  'I see no immediate concerns.',
  'The wind is steady and manageable.',
  'The weather is **perfectly calm**.',
  'Les conditions restent favorables.',
  'Tout va bien à bord.',
  'La situation est sous contrôle.',
  'Rien à signaler.',
  'Pas d’inquiétude.',
])('"%s" is left out unless the rules say so, too', (claim) => {
  // The line break has to survive, too: the text is split behind its separators, so joining the
  // kept pieces restores them.
  const rest = 'Reef before dark.\n- Watch the sky.';
  expect(carefulWords(`${claim} ${rest}`, false)).toBe(rest);
  expect(carefulWords(`${claim} ${rest}`, true)).toBe(`${claim} ${rest}`);
});

// Some hold `good`, `stable` or `safe`, but negated, weakened or not said of the conditions.
test.each([
  'The pressure is unknown: watch the sky.',
  'Conditions are not good.',
  'The wind is becoming less stable.',
  'Keep clear of the shore, and seek a safe harbour.',
  'Ease the sheets if the helm is not comfortable.',
  'Réduisez la toile avant la nuit pour rester en sécurité.',
  'Le vent n’est plus stable.',
])('"%s" stays', (advice) => expect(carefulWords(advice, false)).toBe(advice));

test.each(['No dangers ahead.', 'You can safely sleep.', 'Vous pouvez dormir.'])(
  '"%s" no model can know',
  (claim) => expect(carefulWords(`${claim} Hold your course.`, true)).toBe('Hold your course.'),
);
