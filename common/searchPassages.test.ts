import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { passagesOf, searchIn } from './searchPassages';

const read = (language: string) =>
  readFileSync(join(import.meta.dirname, `../data/handbook/${language}.md`), 'utf8');
const english = passagesOf(read('en'));
const french = passagesOf(read('fr'));
const search = searchIn([...english, ...french]);

/** The program only shows text passages with a higher score than this. */
const MIN_SCORE = 0.3;

test('the handbook has as many passages in French as in English, between 80 and 120', () => {
  expect(english.length).toBe(french.length);
  expect(english.length).toBeGreaterThanOrEqual(80);
  expect(english.length).toBeLessThanOrEqual(120);
});

test.each([
  ['How do I find north?', /^At night Polaris/],
  ['How do I find north without a compass?', /Polaris|magnet|noon|north/i],
  [
    'How can I find my latitude with the pole star?',
    /^Latitude in the northern hemisphere is the height of Polaris/,
  ],
  ['how to find longitude with a watch', /longitude|watch/i],
  ['How far away is the horizon?', /^Distance to the horizon/],
  ['How do I estimate my boat speed?', /speed/i],
  ['steering with lost rudder', /rudder is lost|drogue/],
  ['What do birds tell about land?', /Terns/],
  ['How far is that lighthouse?', /^A light just on the horizon/],
  ['How fast am I going without a log?', /speed/i],
  ['Comment connaître ma longitude ?', /longitude/i],
  ['À quelle distance est ce phare ?', /^Un feu/],
  ['southern cross', /Southern Cross/],
  ['Comment trouver ma latitude avec le soleil à midi ?', /soleil.*midi/i],
  ['Comment estimer la vitesse du bateau ?', /vitesse/i],
  ['gouverner sans safran', /safran/i],
  ['se diriger avec la houle', /houle/],
  ['naviguer aux étoiles', /étoile/i],
  ['latitude at noon without a sextant', /sun/],
  ['À quelle distance est l’horizon ?', /^La distance de l’horizon/],
  ['Comment trouver le nord avec la Grande Ourse ?', /Grande Ourse/],
])('"%s" finds a passage that answers it', (question, answer) => {
  const [best] = search(question, 5);
  expect(best?.text).toMatch(answer);
  expect(best?.score).toBeGreaterThan(MIN_SCORE);
  expect(best?.score).toBeLessThanOrEqual(1);
});

test.each([
  'How do I bake bread on board?',
  'What is the capital of France?',
  'how to repair a diesel engine injector',
  'Who won the football match yesterday?',
  'Which medicine helps against seasickness?',
  'Comment cuire des pâtes ?',
  'Quel est le prix d’une place de port à La Rochelle ?',
  'Comment réparer un moteur diesel ?',
  '',
])('"%s" finds no relevant passage', (question) => {
  for (const { score } of search(question, 5)) expect(score).toBeLessThanOrEqual(MIN_SCORE);
});
