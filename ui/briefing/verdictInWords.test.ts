/*
 * Checks that the most careful verdict in an English or French text wins, and that a text cannot
 * relax the judged verdict.
 */
import { expect, test } from 'vitest';
import { shownVerdict, verdictInWords } from './verdictInWords';

// In the last row the verdict words are merely parts of longer words, so nothing matches.
test.each([
  ['WAIT: do not GO', 'WAIT'],
  ['**Verdict**: GO, avec PRUDENCE au raz', 'CAUTION'],
  ['ATTENTE. Un départ demain serait un GO.', 'WAIT'],
  ['This is a NO-GO', 'WAIT'],
  ['GO', 'GO'],
  ['The GOLFE is calm; CAUTIONARY tales', null],
])('"%s" advises %s', (text, verdict) => {
  expect(verdictInWords(text)).toBe(verdict);
});

test('a text makes a verdict more careful, never less', () => {
  expect(shownVerdict('GO', 'CAUTION')).toBe('CAUTION');
  expect(shownVerdict('WAIT', 'GO')).toBe('WAIT');
  expect(shownVerdict('CAUTION', null)).toBe('CAUTION');
});
