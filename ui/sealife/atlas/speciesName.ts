import type { ContentLanguage } from '../../core/i18n/language';
import type { CommonNames } from './findSpecies';
import type { MarineSpecies } from './species';

/** Its common name in the language or else in the other; without one the scientific name. */
export const displayName = (
  { scientificName }: MarineSpecies,
  { en, fr }: CommonNames = {},
  language: ContentLanguage,
) => (language === 'fr' ? (fr ?? en) : (en ?? fr)) ?? scientificName;
