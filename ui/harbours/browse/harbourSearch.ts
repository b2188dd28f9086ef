import { type Found, type Passage, type Search, searchIn } from '../../../common/searchPassages';
import { countryNames } from '../card/countryNames';
import { coasts } from '../pilot/coastTexts';
import type { PoiType, SeaSeekPoi } from '../pilot/seaSeekPoi';
import { type BuiltInPoi, SEASEEK_POIS } from '../pilot/seaSeekPois';
import { coastOf } from './coasts';

/** What people call each kind, in both languages. */
const KIND_WORDS: Partial<Record<PoiType, string>> = {
  port: 'port harbour harbor',
  marina: 'marina yacht plaisance pontoon ponton',
  anchorage: 'anchorage anchor bay mouillage ancrage baie',
};

/** All words that a place is found by: its name, kind, country and coast, in both languages. */
export function wordsFor(poi: SeaSeekPoi & { country?: string }): string {
  const { name, type, country } = poi;
  const coast = coastOf(poi, country);
  return [
    name,
    KIND_WORDS[type],
    ...(country ? [countryNames('en').of(country), countryNames('fr').of(country)] : []),
    ...(coast ? coasts[coast] : []),
  ].join('. ');
}

interface Indexed extends Passage {
  poi: BuiltInPoi;
}

let search: Search<Indexed> | undefined;

/** Below this a place has something else to do with what was asked. */
const THRESHOLD = 0.35;

/** The built-in places that a few words in either language describe, best first. */
export function semanticSearchPOIs(query: string, most: number): Found<Indexed>[] {
  search ??= searchIn(SEASEEK_POIS.map((poi) => ({ poi, section: '', text: wordsFor(poi) })));
  return search(query, most).filter(({ score }) => score >= THRESHOLD);
}
