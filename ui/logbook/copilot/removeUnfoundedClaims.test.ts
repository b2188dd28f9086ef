/*
 * Checks which English and French sentences the filter drops from a model's text. Praise goes or
 * stays with the `isNominal` flag, advice that merely shares its words survives, and claims of
 * safety go even when the flag is true.
 */
import { expect, test } from 'vitest';
import { removeUnfoundedClaims } from './removeUnfoundedClaims';

// The copilot is a language model that advises on the boat's readings. Fixed rules judge these readings too.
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
])('"%s" is removed unless the copilot’s rules find the conditions nominal too', (claim) => {
  // The line break and the dash must survive, since the remaining sentences are joined without a
  // separator.
  const advice = 'Reef before dark.\n- Watch the sky.';
  expect(removeUnfoundedClaims(`${claim} ${advice}`, false)).toBe(advice);
  expect(removeUnfoundedClaims(`${claim} ${advice}`, true)).toBe(`${claim} ${advice}`);
});

// Praise words alone don't condemn a sentence: "safe harbour" lacks a matching verb or subject,
// and "less" before "stable" reverses it.
test.each([
  'The pressure is unknown: watch the sky.',
  'Conditions are not good.',
  'The wind is becoming less stable.',
  'Keep clear of the shore, and seek a safe harbour.',
  'Ease the sheets if the helm is not comfortable.',
  'Réduisez la toile avant la nuit pour rester en sécurité.',
  'Le vent n’est plus stable.',
])('"%s" is kept', (advice) => expect(removeUnfoundedClaims(advice, false)).toBe(advice));

test.each(['No dangers ahead.', 'You can safely sleep.', 'Vous pouvez dormir.'])(
  '"%s" is always removed',
  (claim) => expect(removeUnfoundedClaims(`${claim} Hold your course.`, true)).toBe('Hold your course.'),
);
