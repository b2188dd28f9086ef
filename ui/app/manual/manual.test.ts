/*
 * Keeps the manual in step with the program, in both directions: what a page quotes must exist as
 * a label, and what the screen names must be quoted on some page. Labels for the first check are
 * taken from the source text by regular expressions, those for the second from the loaded modules.
 * The other tests compare the structure of the two languages and check the excerpts for a language
 * model. Blanks are normalized before texts are compared, as French typography uses no-break
 * spaces.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { MENUS, type MenuEntry } from '../../../common/menu';
import type { Text } from '../../core/i18n/texts';
import { featureFaults, findFeatures } from '../foundFeatures';
import { pages as english } from './englishPages';
import { pages as french } from './frenchPages';
import { formatManualExcerpts } from './manual';
import { readManual } from './manualPage';

const LANGUAGES = ['en', 'fr'] as const;
const PAGES = { en: english, fr: french };
/** Maximum length of a section: the discovery assistant's replies contain whole sections. */
const LONGEST_SECTION = 900;

/** Replaces no-break spaces and line breaks by plain spaces. */
const withPlainBlanks = (text: string) => text.replace(/\s+/g, ' ').trim();

/**
 * Matches a literal in single or double quotes, escaped characters included. It contains one
 * capturing group, so a pattern gains one group per use.
 */
const STRING = String.raw`('(?:[^'\\\n]|\\.)*'|"(?:[^"\\\n]|\\.)*")`;
const PAIR = new RegExp(String.raw`\[\s*${STRING},\s*${STRING},?\s*\]`, 'g');
/**
 * Some labels that are the same in both languages aren't written as pairs, but as the name of a record, or as a word in a view,
 * such as "SOS".
 */
const NAME = new RegExp(String.raw`\b(?:label|name|title): ${STRING}`, 'g');
/**
 * The first group is a quoted literal with a capital letter, the second the text before a closing
 * tag: `>SOS</` yields "SOS".
 */
const WORD_IN_VIEW = /(?<=[ {(])('[A-Z][^'\n]*')|>([^<>{}]+)<\//g;

const literalText = (literal: string) =>
  withPlainBlanks(
    literal
      .replace(/^(['"])(.*)\1$/, '$2')
      .replace(/\\u([0-9a-f]{4})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))
      .replace(/\\(.)/g, '$1'),
  );

/** All labels of the program, read from its source files: a test can't load all modules that contain texts. */
function readLabels() {
  const labels = { en: new Set<string>(), fr: new Set<string>() };
  // A label found without a translation counts for both languages.
  const add = (en = '', fr = en) => {
    labels.en.add(literalText(en));
    labels.fr.add(literalText(fr));
  };
  // The folders are relative to the working directory, so the tests must run from the one that
  // contains them.
  for (const folder of ['ui', 'common', 'host']) {
    for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
      if (!/(?<!\.test)\.tsx?$/.test(file)) continue;
      const source = readFileSync(join(folder, file), 'utf8');
      for (const [, en, fr] of source.matchAll(PAIR)) add(en, fr);
      // Without this removal, the French half of a pair could match `WORD_IN_VIEW` and be taken
      // for an English label as well.
      const otherSource = source.replace(PAIR, '');
      for (const [, name, text] of otherSource.matchAll(file.endsWith('x') ? WORD_IN_VIEW : NAME))
        add(name ?? text);
    }
  }
  return labels;
}

/** A pattern that matches a label with `{{value}}` placeholders; null if it has hardly any other text. */
function patternOf(label: string): RegExp | null {
  const parts = label.split(/\{\{\w+\}\}/);
  // A label without placeholders is compared literally instead. One with fewer than three letters
  // besides them would match almost any text.
  if (parts.length < 2 || parts.join('').replace(/[^\p{L}]/gu, '').length < 3) return null;
  // "Preset {{name}} deleted" becomes `^Preset .+ deleted$`. Special characters are escaped, so
  // the plus sign of "+{{count}} more" stands for itself.
  return new RegExp(`^${parts.map((part) => part.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')).join('.+')}$`);
}

const QUOTED = { en: /"([^"]*)"/g, fr: /«([^»]*)»/g };
/** Quotation marks that remain after all quoted texts are removed, or that belong to another language. */
const STRAY_MARK = /["“”«»]/;

test('every quoted text in the manual is a label of the program', () => {
  const labels = readLabels();
  const faults = LANGUAGES.flatMap((language) => {
    const patterns = [...labels[language]].flatMap((label) => patternOf(label) ?? []);
    const isLabel = (text: string) =>
      labels[language].has(text) || patterns.some((pattern) => pattern.test(text));
    return Object.entries(PAGES[language]).flatMap(([file, markdown]) => {
      const quoted = [...markdown.matchAll(QUOTED[language])].map(([, text = '']) => withPlainBlanks(text));
      // With the complete quotations gone, a mark that is left is unpaired or of the wrong
      // language.
      const unquotedLines = markdown.replace(QUOTED[language], '').split('\n');
      return [
        ...quoted.filter((text) => !isLabel(text)).map((text) => `${file}: no label "${text}"`),
        ...unquotedLines
          .filter((line) => STRAY_MARK.test(line))
          .map((line) => `${file}: a stray quotation mark: ${line}`),
      ];
    });
  });
  expect(faults).toEqual([]);
});

test('the excerpts for a language model are about the question, and there are none for an unrelated one', async () => {
  const [heading, ...excerpts] = (await formatManualExcerpts('My first steps?', 'en')).split('\n\n');
  expect(heading).toMatch(/^## Official documentation excerpts/);
  // The excerpt's heading must be followed directly by its text, because the length check below
  // takes the second line as the body.
  expect(excerpts[0]).toMatch(/^### First steps › .+\n\w/);
  for (const excerpt of excerpts) expect(excerpt.split('\n')[1]?.length).toBeLessThanOrEqual(701); // 700 characters and an ellipsis
  expect(await formatManualExcerpts('Premiers pas', 'fr')).toMatch(/^## Extraits .+\n\n### Premiers pas › /);
  expect(await formatManualExcerpts('Who won the cup?', 'en')).toBe('');
});

test('each page has as many sections in French as in English, and none is too long for a reply', () => {
  const en = readManual(english);
  const fr = readManual(french);
  // There is one entry per section, so equal lists mean the same pages in the same order with
  // equally many sections.
  expect(fr.map(({ page }) => page)).toEqual(en.map(({ page }) => page));
  const chunks = [...en, ...fr];
  const tooLong = chunks.filter(({ markdown }) => markdown.length > LONGEST_SECTION);
  expect(tooLong.map(({ id, markdown }) => `${id} has ${markdown.length} characters`)).toEqual([]);
  const ids = chunks.map(({ id }) => id);
  // An id is listed if it occurred earlier, so ids must be unique across both languages together.
  expect(ids.filter((id, index) => ids.indexOf(id) < index)).toEqual([]);
});

/** The labels that a new user sees on the screen, each with the kind of thing that it names. */
async function namesOnScreen(): Promise<[kind: string, label: Text][]> {
  // Leaflet reads these globals when it is loaded.
  const element = { style: {}, getContext: () => null, firstChild: null };
  vi.stubGlobal('navigator', { language: 'en', userAgent: '', platform: '' });
  const target = { addEventListener() {}, removeEventListener() {} };
  vi.stubGlobal('document', { ...target, documentElement: element, createElement: () => element });
  vi.stubGlobal('window', { ...target, screen: {} });
  // Must finish before the imports below, since `LAYER_CATEGORIES` collects the switches of the
  // features while its module loads.
  await findFeatures();
  // A feature that failed to load could leave its labels out of the lists, and the manual would
  // pass unchecked for them.
  expect(featureFaults).toEqual([]);
  const { menuItems, settingsFields, tabs } = await import('../features');
  const { LAYER_CATEGORIES } = await import('../layers/layerCategories');
  const { SETTINGS_TABS } = await import('../settings/settingsTabs');
  const entries = MENUS.flatMap((menu): readonly (MenuEntry | null)[] => menu.entries);
  const named: [kind: string, labels: readonly Text[]][] = [
    ['tab', tabs.map(({ label }) => label)],
    ['layer', LAYER_CATEGORIES.flatMap(({ switches }) => switches.map(({ label }) => label))],
    ['entry of the chart’s menu', menuItems.map(({ label }) => label)],
    ['entry of the program’s menu', entries.flatMap((entry) => (entry ? [entry.label] : []))],
    [
      'tab of the settings',
      SETTINGS_TABS.flatMap((tab) => [tab, ...(tab.tabs ?? [])]).map(({ label }) => label),
    ],
    ['section of the settings', settingsFields.map(({ section }) => section)],
  ];
  return named.flatMap(([kind, labels]) => labels.map((label): [string, Text] => [kind, label]));
}

test('the manual mentions every tab, layer, menu entry and section of the settings', async () => {
  const missing = new Set<string>();
  for (const [kind, label] of await namesOnScreen()) {
    // For a text with plural forms, the general form is the one looked up.
    const pair = 'other' in label ? label.other : label;
    // The index picks the language from the pair, so `LANGUAGES` must keep the order English,
    // French.
    LANGUAGES.forEach((language, index) => {
      const name = withPlainBlanks(pair[index] ?? '');
      // The quotation marks are part of the search: a mere mention of the word in a sentence isn't
      // enough. The plain spaces inside the French marks match because the page's blanks are
      // normalized too.
      const mark = language === 'en' ? `"${name}"` : `« ${name} »`;
      if (!Object.values(PAGES[language]).some((markdown) => withPlainBlanks(markdown).includes(mark)))
        missing.add(`No page mentions the ${kind} ${mark}`);
    });
  }
  expect([...missing]).toEqual([]);
});
