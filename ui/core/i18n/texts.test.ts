/*
 * Checks how texts are translated, filled in and stored, and that the interface's tables agree in
 * both languages. Most tests pass small texts written here straight to `lookUp`. The storage test
 * sends an error through `errorMessage`, a structured clone and the `StoredMessage` schema before
 * translating it, and the last test loads the real tables with `allTexts`.
 */
import * as v from 'valibot';
import { expect, test, vi } from 'vitest';
import { formatNumber } from './format';
import { detectLanguage } from './language';
import { StoredMessage } from './storedMessage';
import { errorMessage, TextError } from './textError';
import { inBothLanguages, lookUp, type Text } from './texts';

test.each([
  [['fr-fr', 'fr', 'en-US'], 'fr-FR'],
  [[null, '', 'de'], 'de'],
  [['[null]', 'en-US@posix', 'fr'], 'fr'],
  [[undefined], 'en'],
])('the language detected from %j is %s', (candidates, language) => {
  // The first usable candidate wins, with its case normalised; null, empty and malformed tags are
  // skipped, and `en` remains if nothing is left.
  expect(detectLanguage(candidates)).toBe(language);
});

test('placeholders are filled in, and the plural form follows the rules of the language', () => {
  const files: Text = {
    one: ['{{count}} file', '{{count}} fichier'],
    other: ['{{count}} files', '{{count}} fichiers'],
  };
  expect(['en', 'fr'].flatMap((l) => [0, 1, 2].map((count) => lookUp(files, l as 'en', { count })))).toEqual([
    '0 files',
    '1 file',
    '2 files',
    '0 fichier', // in French 0 is singular
    '1 fichier',
    '2 fichiers',
  ]);
  // A placeholder without a value stays as written, and values aren't escaped as HTML.
  expect(lookUp(['{{name}} {{cat}}', ''], 'en', { name: '<Ida>' })).toBe('<Ida> {{cat}}');
});

test('a stored error message is translated when it is shown, with its nested reason and numbers', () => {
  const busy = new TextError(['{{name}} is busy.', '{{name}} est occupé.'], { name: 'Open-Meteo' });
  // Formatted now for each language, because a bare number in `values` would be formatted by
  // `lookUp` without the one decimal asked for here.
  const height = inBothLanguages((language) => formatNumber(3, 1, language));
  const failed = new TextError(['{{height}} m, but: {{reason}}', '{{height}} m, mais : {{reason}}'], {
    height,
    reason: errorMessage(busy),
  });
  const storedMessage = v.parse(StoredMessage, structuredClone(errorMessage(failed)));
  expect(lookUp(storedMessage, 'en')).toBe('3.0 m, but: Open-Meteo is busy.');
  // The no-break space comes from `lookUp`, which puts it before the colon of the French wording.
  expect(lookUp(storedMessage, 'fr')).toBe('3,0 m, mais\u00a0: Open-Meteo est occupé.');
  expect(lookUp(errorMessage(new Error('HTTP 500')), 'fr')).toBe('HTTP 500');
  const unsaved = errorMessage(new Error('Internal error committing transaction.')); // Chromium's, on a full disk
  expect(lookUp(unsaved, 'fr')).toContain('le disque, peut-être plein');
  expect(v.is(StoredMessage, { text: ['one'] })).toBe(false);
});

/** Every text of the interface, with its file, table and key. */
async function allTexts(): Promise<[string, Text][]> {
  vi.stubGlobal('navigator', { language: 'en', platform: '' });
  // `*exts.ts` matches both `texts.ts` and names like `kitTexts.ts`.
  const modules = import.meta.glob<Record<string, unknown>>(['/ui/**/*exts.ts', '!/ui/core/i18n/*'], {
    eager: false,
  });
  const loaded = await Promise.all(
    Object.entries(modules).map(async ([file, load]) => [file, await load()] as const),
  );
  return loaded.flatMap(([file, tables]) =>
    Object.entries(tables).flatMap(([table, texts]) =>
      Object.entries(texts as Record<string, Text>).map(([key, text]): [string, Text] => [
        `${file} ${table}.${key}`,
        text,
      ]),
    ),
  );
}

test('each text has the same placeholders in both languages', async () => {
  // Order and repetition don't count: "{{b}} {{a}} {{b}}" gives "{{a}},{{b}}".
  const placeholders = (text: string) => [...new Set(text.match(/\{\{\w+\}\}/g))].sort().join();
  const pairs = (await allTexts()).flatMap(([name, text]) =>
    ('other' in text ? [text.one, text.other] : [text]).map((pair) => ({ name, pair })),
  );
  // Without this, a glob that matched no files would let the checks below pass on an empty list.
  expect(pairs.length).toBeGreaterThan(300);
  expect(
    pairs.filter(({ pair: [english, french] }) => placeholders(english) !== placeholders(french)),
  ).toEqual([]);
  expect(pairs.filter(({ pair }) => pair.some((text) => !text.trim()))).toEqual([]);
});
