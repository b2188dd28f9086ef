/*
 * Checks how questions lead to passages of the handbook, with `fetch` replaced so that no search
 * service is needed. A rejected request sends `ragSearch` to the built-in handbook, and a made-up
 * reply exercises the filter and the cache. The other tests cover the nearest ports and the text
 * that presents passages to the language model.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { formatRagPassages } from './emergencyPrompt';
import { starters } from './emergencyTexts';
import { ragSearch } from './handbookSearch';
import { portsPassage } from './useEmergencyChat';

// Restores only `fetch` and the clock. The availability and the results that `handbookSearch`
// caches stay in its module from one test to the next.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * Needs the same keys as `starters`, with the English pattern first: a new question without an
 * entry here makes the test throw.
 */
const FIRST_PASSAGES = {
  position: [/latitude from the height of the noon sun/, /latitude par la hauteur du soleil/],
  compass: [/^Check the compass with the sun/, /^Vérifier le compas avec le soleil/],
  island: [/^You see an island/, /^Vous voyez une île/],
  port: [/^The course to the nearest port/, /^Le cap à suivre vers le port/],
};

test('without the search service each suggested question finds the right passage of the handbook', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  for (const [id, questions] of Object.entries(starters))
    for (const [i, question] of [...questions].entries())
      expect((await ragSearch(question as string))[0]?.text, `${question}`).toMatch(
        FIRST_PASSAGES[id as keyof typeof FIRST_PASSAGES][i] as RegExp,
      );
});

// Plain cries for help that share few words with the handbook must still bring up the urgent
// passage as the first result.
test.each([
  ['We are sinking', /^In danger/],
  ['We hit a rock', /^In danger/],
  ['Nous coulons, que faire ?', /^En danger/],
  ['The mast is broken', /^When the mast is broken/],
])('"%s" finds the handbook’s passage on danger or damage first', async (question, passage) => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  expect((await ragSearch(question))[0]?.text).toMatch(passage);
});

// "Port" is also a side of the boat, so the word alone must not bring up the list.
test.each([
  ['Nearest harbour?', 1],
  ['Where is a marina', 1],
  ['Is there shelter?', 1],
  ['Où s’abriter ?', 1],
  ['Le port le plus proche ?', 1],
  ['The mast is broken', 0],
  ['Water comes in on the port side', 0],
])('"%s" gets %i list of the nearest ports', (question, count) => {
  const ports = ['Horta: course 274° true, 312 NM'];
  expect(portsPassage(question, { lat: 38, lng: -25 }, ports)).toHaveLength(count);
});

test('results of the search service are cached, and unrelated passages dropped', async () => {
  // Only `Date` is faked, so the timeouts in `ragSearch` still run on real timers.
  vi.useFakeTimers({ now: Date.now() + 3_600_000, toFake: ['Date'] }); // the cached availability has expired
  const requests: string[] = [];
  const results = [0.9, 0.31, 0.3, 0.1].map((score) => ({ text: `${score}`, section: '', score }));
  vi.stubGlobal('fetch', async (address: string) => {
    // Keeps what follows the last slash, which is enough to tell the two requests apart.
    requests.push(address.replace(/.*\//, ''));
    // One reply serves both requests, because the health check reads only `ok`.
    return Response.json({ results });
  });
  expect(await ragSearch('Polaris')).toEqual(results.slice(0, 2)); // a score of 0.3 or less is unrelated
  // Trimming and lower case turn both questions into the key `polaris:5`, so this one makes no
  // request.
  expect(await ragSearch('  polaris ')).toEqual(results.slice(0, 2));
  expect(requests).toEqual(['health', 'search']);
});

test('passages are numbered, with their section', () => {
  const passage = { section: 'Chapter 5', score: 0.873, text: 'Look up.' };
  // The score 0.873 is rounded to 87%, and an empty section leaves out its brackets.
  expect(formatRagPassages([passage, { ...passage, section: '' }])).toContain(
    ':\n[1] [Chapter 5] (relevance: 87%)\nLook up.\n\n[2] (relevance: 87%)\nLook up.\n\nYou MUST',
  );
  // Without passages the closing instruction must go too, not just the list.
  expect(formatRagPassages([])).toBe('');
});
