import { type ScoredPassage, type Search, searchIn, type TextPassage } from '../../../common/searchPassages';
import { countryNames } from '../card/countryNames';
import { coasts } from '../pilot/coastTexts';
import type { PoiType, SeaSeekPoi } from '../pilot/seaSeekPoi';
import { type BuiltInPoi, SEASEEK_POIS } from '../pilot/seaSeekPois';
import { coastOf } from './coasts';

/** Search words for each type of place, in both languages. */
const KIND_WORDS: Partial<Record<PoiType, string>> = {
  port: 'port harbour harbor',
  marina: 'marina yacht plaisance pontoon ponton',
  anchorage: 'anchorage anchor bay mouillage ancrage baie',
};

/**
 * Returns the text that a place of the pilot guide (SeaSeek) is indexed under: its names, type, country and coast, in both
 * languages.
 */
export function wordsFor(poi: SeaSeekPoi & Partial<Pick<BuiltInPoi, 'country' | 'otherNames'>>): string {
  const { name, otherNames = [], type, country } = poi;
  const coast = coastOf(poi, country);
  return [
    ...new Set([name, ...otherNames]),
    KIND_WORDS[type],
    ...(country ? [countryNames('en').of(country), countryNames('fr').of(country)] : []),
    ...(coast ? coasts[coast] : []),
  ].join('. ');
}

interface Indexed extends TextPassage {
  poi: BuiltInPoi;
}

/** Cache of the search index, which is built at the first search. */
let search: Search<Indexed> | undefined;

/** Words that no place has are skipped: "diesel in Horta" finds Horta. */
const UNKNOWN_SHARE = 0;

/** Results with a lower score have little to do with the query. */
const MIN_SCORE = 0.35;

/** Returns the built-in places that match a query in either language, best first. */
export function semanticSearchPOIs(query: string, maxCount: number): ScoredPassage<Indexed>[] {
  search ??= searchIn(
    SEASEEK_POIS.map((poi) => ({ poi, section: '', text: wordsFor(poi) })),
    UNKNOWN_SHARE,
  );
  return search(query, maxCount).filter(({ score }) => score >= MIN_SCORE);
}
