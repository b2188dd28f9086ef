import type { ContentLanguage } from '../../core/i18n/language';

/** Made once: it takes long. */
const names = {
  en: new Intl.DisplayNames('en', { type: 'region' }),
  fr: new Intl.DisplayNames('fr', { type: 'region' }),
};

/** The names of countries by their two letters. */
export const countryNames = (language: ContentLanguage) => names[language];
