import { useMemo } from 'react';
import { formatNumber } from './format';
import { type ContentLanguage, useContentLanguage } from './language';

type Pair = readonly [english: string, french: string];

/** One text in both languages; with `one`, the other wording serves every count but one. */
export type Text = Pair | { readonly one: Pair; readonly other: Pair };

/**
 * A message for the sailor that is kept, such as why something failed. The view looks it up, so that it follows a change
 * of language. A plain string is in the words of somebody else, a service or a file, and stays as it is.
 */
export type Told = string | { readonly text: Text; readonly values?: Values | undefined };

export type Values = Readonly<Record<string, number | Told>>;

export type TextLookup = (text: Text | Told, values?: Values) => string;

/** A feature's texts. The table is named as the texts' namespace is, its entries as their keys are. */
export function defineTexts<T extends Readonly<Record<string, Text>>>(texts: T): T {
  return texts;
}

const pluralRules = { en: new Intl.PluralRules('en'), fr: new Intl.PluralRules('fr') };

function wording(text: Text, language: ContentLanguage, count: Values[string] | undefined): string {
  const pair = 'other' in text ? text[isOne(language, count) ? 'one' : 'other'] : text;
  return pair[language === 'fr' ? 1 : 0];
}

function isOne(language: ContentLanguage, count: Values[string] | undefined): boolean {
  return typeof count === 'number' && pluralRules[language].select(count) === 'one';
}

/** The text with its `{{name}}` places filled. What has no value stays as written. */
export function lookUp(text: Text | Told, language: ContentLanguage, values: Values = {}): string {
  if (typeof text === 'string') return text;
  if ('text' in text) return lookUp(text.text, language, text.values);
  return wording(text, language, values.count).replace(/\{\{(\w+)\}\}/g, (place, name: string) => {
    const value = values[name] ?? place;
    return typeof value === 'number' ? formatNumber(value, undefined, language) : lookUp(value, language);
  });
}

/** What a function writes in each language, as a kept value: a date, a number with its decimals. */
export const inEach = (write: (language: ContentLanguage) => string): Told => ({
  text: [write('en'), write('fr')],
});

export function textsIn(language: ContentLanguage): TextLookup {
  return (text, values) => lookUp(text, language, values);
}

/** The look-up for a view, which is redrawn when the language changes. */
export function useText(): TextLookup {
  const language = useContentLanguage();
  return useMemo(() => textsIn(language), [language]);
}
