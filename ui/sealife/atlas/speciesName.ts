import type { ContentLanguage } from '../../core/i18n/language';
import type { CommonNames } from './findSpecies';
import type { MarineSpecies } from './species';

/** The common name in this language or else in the other one. The scientific name if there is none. */
export const displayName = (
  { scientificName }: MarineSpecies,
  { en, fr }: CommonNames = {},
  language: ContentLanguage,
) => (language === 'fr' ? (fr ?? en) : (en ?? fr)) ?? scientificName;
