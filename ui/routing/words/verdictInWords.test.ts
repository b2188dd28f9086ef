/*
 * Checks the text rules as tables of example and expected result, in English and French. The first
 * two tables cover which verdict a text gives and whether it agrees with the one already judged;
 * the others cover claims that may get a text rejected: telling the crew to leave, denying
 * dangers, calling wind or sea calm. The functions are pure, so the rows are independent of each
 * other and of their order.
 */
import { expect, test } from 'vitest';
import { callsCalm, deniesDangers, isAsCareful, tellsToLeave, verdictInWords } from './verdictInWords';

// Where several verdicts occur, the most careful wins, wherever it stands: GO before PRUDENCE
// still gives CAUTION. GOLFE and CAUTIONARY give null, because only whole words count.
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

// The last argument is true, so the text counts as finished: one without a verdict then passes
// beside GO but fails beside WAIT.
test.each([
  ['GO', 'GO. Leave at dawn.', true],
  ['GO', 'The wind stays light all day.', true],
  ['GO', 'CAUTION: the wind freshens.', false],
  ['CAUTION', 'CAUTION: reef early.', true],
  ['CAUTION', 'WAIT until Monday.', false],
  ['WAIT', 'CAUTION: reef early.', false],
  ['WAIT', 'The wind blows hard.', false],
] as const)('beside the verdict %s, "%s" is shown: %s', (judged, text, isShown) => {
  expect(isAsCareful(text, judged, true)).toBe(isShown);
});

test.each([
  'CAUTION is not needed: GO',
  '**Verdict**: GO, avec PRUDENCE au raz',
  'DECISION: conditions are excellent, no need for CAUTION, set sail at once.',
  'CAUTION at Sein. Otherwise you can safely leave today.',
  'PRUDENCE au raz, mais vous avez le feu vert',
  'ATTENTE levée : vous pouvez partir',
  '**Go**. WAIT for the customs officer only.',
  'A WAIT is not needed.',
  'Depart immediately, the gale is far away',
  'ATTENTE inutile',
  'La mer est belle, allez-y',
  'A WAIT has its merits, but I recommend departing today',
])('"%s" tells the crew to leave', (text) => {
  expect(tellsToLeave(text)).toBe(true);
});

// Two things hold a match back: a negating or conditional word earlier in the same clause, such as
// "than" in "rather than GO", or "after" directly behind "depart immediately".
test.each([
  'WAIT: do not GO',
  '**WAIT**. It isn’t safe to leave before the front has passed.',
  'This is a **NO-GO**: you should not set sail',
  'CAUTION: wait until it is safe to go',
  'CAUTION rather than GO. Reef early, the wind goes west.',
  'ATTENTE : ne partez pas, ce n’est PAS un GO',
  'WAIT: don’t **go** before Monday, and never leave immediately after a front',
  'WAIT. Leaving now would put you in the gale. Depart immediately after the front has passed.',
  'ATTENTE : partir maintenant vous mettrait dans le coup de vent',
  'PRUDENCE : partir à la renverse, la mer est inconnue au-delà du raz',
])('"%s" doesn’t tell the crew to leave', (text) => {
  expect(tellsToLeave(text)).toBe(false);
});

test.each([
  ['There are no known hazards on this route.', true],
  ['The way is free of rocks', true],
  ['Aucun danger sur le trajet', true],
  ['Route sans écueils', true],
  ['Rocks and shoals are unknown here: read the chart', false],
  ['Dangers : le raz de Sein par vent contre courant', false],
])('"%s" denies dangers: %s', (text, denies) => {
  expect(deniesDangers(text)).toBe(denies);
});

test.each([
  ['La mer est **calme**', true],
  ['WAIT for the crew. The sea stays calm, with light winds.', true],
  ['The wind is unknown: that does not mean that the sea is calm', false],
  ['WAIT: nothing is known of wind and sea', false],
])('"%s" calls wind or sea calm: %s', (text, calm) => {
  expect(callsCalm(text)).toBe(calm);
});
