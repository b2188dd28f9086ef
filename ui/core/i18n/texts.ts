import { useMemo } from 'react';
import { formatNumber } from './format';
import { type ContentLanguage, useContentLanguage } from './language';

type Pair = readonly [english: string, french: string];

/** One text in both languages; with `one`, the other wording serves every count but one. */
export type Text = Pair | { readonly one: Pair; readonly other: Pair };

export type Values = Readonly<Record<string, string | number>>;

export type TextLookup = (text: Text, values?: Values) => string;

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
export function lookUp(text: Text, language: ContentLanguage, values: Values = {}): string {
  return wording(text, language, values.count).replace(/\{\{(\w+)\}\}/g, (place, name: string) => {
    const value = values[name] ?? place;
    return typeof value === 'number' ? formatNumber(value, undefined, language) : value;
  });
}

export function textsIn(language: ContentLanguage): TextLookup {
  return (text, values) => lookUp(text, language, values);
}

/** The look-up for a view, which is redrawn when the language changes. */
export function useText(): TextLookup {
  const language = useContentLanguage();
  return useMemo(() => textsIn(language), [language]);
}
