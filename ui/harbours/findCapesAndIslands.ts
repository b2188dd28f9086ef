import table from '../../data/capesAndIslands.json';
import type { SearchEntry } from '../core/feature';
import { type ContentLanguage, contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { countryNames } from './card/countryNames';
import { place as texts } from './harbourTexts';

interface Landmark {
  kind: string;
  name: string;
  /** Missing if it is the same. */
  nameFr?: string;
  otherNames?: readonly string[];
  /** Two letters. */
  country: string;
  lat: number;
  lng: number;
}

const toSearchEntry =
  (language: ContentLanguage) =>
  ({ kind, name, nameFr = name, otherNames = [], country, lat, lng }: Landmark): SearchEntry => ({
    name: language === 'fr' ? nameFr : name,
    otherNames: [name, nameFr, ...otherNames],
    lat,
    lng,
    kind: 'landmark',
    about: () =>
      `${textsIn(language)(kind === 'cape' ? texts.cape : texts.island)} · ${countryNames(language).of(country)}`,
  });

const entries = {
  en: (table as readonly Landmark[]).map(toSearchEntry('en')),
  fr: (table as readonly Landmark[]).map(toSearchEntry('fr')),
};

/**
 * Returns capes and islands, for the search and "Go to". They can't be added to a route, because their positions lie on land, and
 * nothing else offers them: they aren't shelters.
 */
export const findCapesAndIslands = () => entries[contentLanguage()];
