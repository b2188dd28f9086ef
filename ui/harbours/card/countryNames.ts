import type { ContentLanguage } from '../../core/i18n/language';

/** Cached, because creating them is slow. */
const cachedNames = {
  en: new Intl.DisplayNames('en', { type: 'region' }),
  fr: new Intl.DisplayNames('fr', { type: 'region' }),
};

/** Returns the names of countries by their two-letter codes: `countryNames('en').of('ES')` is "Spain". */
export const countryNames = (language: ContentLanguage) => cachedNames[language];

/** A country's name, after that of a state or county if one is given: "Massachusetts, United States". */
export const countryWithRegion = (country: string, region: string | undefined, language: ContentLanguage) =>
  [region, countryNames(language).of(country)].filter(Boolean).join(', ');
