import { useMemo } from 'react';
import { formatCount, formatNumber } from './format';
import { type ContentLanguage, useContentLanguage } from './language';

export type Pair = readonly [english: string, french: string];

/** A text in both languages. With a plural form, the value `count` selects between `one` and `other`. */
export type Text = Pair | { readonly one: Pair; readonly other: Pair };

/**
 * A message for the user as stores keep it, such as why something failed. The view that shows it translates it, so it
 * follows a change of language. A plain string comes from outside, such as a service's error text, and isn't
 * translated.
 */
export type Message = string | { readonly text: Text; readonly values?: Values | undefined };

export type Values = Readonly<Record<string, number | Message>>;

/** The names of the `{{name}}` placeholders in a string literal. */
type PlaceholdersIn<S> = S extends `${string}{{${infer Name}}}${infer Rest}`
  ? Name | PlaceholdersIn<Rest>
  : never;

type Wording<T> = T extends Pair
  ? T[number]
  : T extends { one: Pair; other: Pair }
    ? Wording<T['one' | 'other']>
    : never;

/**
 * The arguments after a text: a value for each of its placeholders, none if it has none. Where one of several texts is
 * looked up, the values of any of them are accepted.
 */
type ValuesFor<T> = T extends unknown
  ? [PlaceholdersIn<Wording<T>>] extends [never]
    ? [values?: Values]
    : [values: Values & Readonly<Record<PlaceholdersIn<Wording<T>>, Values[string]>>]
  : never;

export type TextLookup = <T extends Text | Message>(text: T, ...values: ValuesFor<T>) => string;

/** Defines a feature's table of texts. Returns it unchanged, with the texts in its type, so that placeholders are checked. */
export function defineTexts<const T extends Readonly<Record<string, Text>>>(texts: T): T {
  return texts;
}

/** Puts no-break spaces where a French line must not break: inside « » and before punctuation and %. */
export const withNoBreakBlanks = (text: string) => text.replace(/(?<=«) | (?=[»:;!?%])/g, '\u00a0');

const pluralRules = { en: new Intl.PluralRules('en'), fr: new Intl.PluralRules('fr') };

function wording(text: Text, language: ContentLanguage, count: Values[string] | undefined): string {
  const pair = 'other' in text ? text[isOne(language, count) ? 'one' : 'other'] : text;
  return language === 'fr' ? withNoBreakBlanks(pair[1]) : pair[0];
}

function isOne(language: ContentLanguage, count: Values[string] | undefined): boolean {
  return typeof count === 'number' && pluralRules[language].select(count) === 'one';
}

/** Translates a text and fills in its `{{name}}` placeholders. One without a value stays as written. */
export function lookUp(text: Text | Message, language: ContentLanguage, values: Values = {}): string {
  if (typeof text === 'string') return text;
  if ('text' in text) return lookUp(text.text, language, text.values);
  return wording(text, language, values.count).replace(/\{\{(\w+)\}\}/g, (place, name: string) => {
    const value = values[name] ?? place;
    if (typeof value !== 'number') return lookUp(value, language);
    return name === 'count' ? formatCount(value, language) : formatNumber(value, undefined, language);
  });
}

/**
 * Calls a formatter for each language and returns the results as a message: for dates and numbers in a stored message.
 */
export const inBothLanguages = (write: (language: ContentLanguage) => string): Message => ({
  text: [write('en'), write('fr')],
});

/** Returns the function that translates texts into one language: for code outside views. */
export function textsIn(language: ContentLanguage): TextLookup {
  return (text, ...[values]) => lookUp(text, language, values);
}

/** Returns the function that translates texts for a view, and redraws the view when the language changes. */
export function useText(): TextLookup {
  const language = useContentLanguage();
  return useMemo(() => textsIn(language), [language]);
}
