import type { ContentLanguage } from '../../core/i18n/language';
import type { CommonNames } from './findSpecies';
import type { MarineSpecies } from './species';

/** The common name, if need be in the other language; else the scientific name. */
export const displayName = (
  { scientificName }: MarineSpecies,
  { en, fr }: CommonNames = {},
  language: ContentLanguage,
) => (language === 'fr' ? (fr ?? en) : (en ?? fr)) ?? scientificName;
