import type { SearchEntry } from '../core/feature';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { openHarbour } from './browse/openPlaces';
import { countryNames } from './card/countryNames';
import { poiTypes, place as texts } from './harbourTexts';
import { useUserPOIs } from './own/useUserPOIs';
import { otherNamesOf } from './pilot/portNames';
import type { SeaSeekPoi } from './pilot/seaSeekPoi';
import { SEASEEK_POIS } from './pilot/seaSeekPois';
import { ownPlaces } from './texts';

/** Converts a place to an entry of the search. `where` returns the text that follows its type. */
const toSearchEntry = ({ id, name, lat, lng, type }: SeaSeekPoi, where: () => string): SearchEntry => ({
  name,
  lat,
  lng,
  about: () => `${textsIn(contentLanguage())(poiTypes[type])} · ${where()}`,
  open: () => openHarbour(id),
});

/** The harbours of the built-in pilot guide ("SeaSeek" in the code). */
const builtIn = SEASEEK_POIS.map((poi) => ({
  ...toSearchEntry(poi, () => {
    const language = contentLanguage();
    const country = countryNames(language).of(poi.country);
    return `${country} · ${textsIn(language)(texts.approximate).toLowerCase()}`;
  }),
  otherNames: otherNamesOf(poi.country, poi.name),
}));

/** Returns the sailor's own places and the built-in ones, for "Go to" and the search. */
export const findPlaces = () => [
  ...useUserPOIs
    .getState()
    .userPOIs.map((poi) => toSearchEntry(poi, () => textsIn(contentLanguage())(ownPlaces.own).toLowerCase())),
  ...builtIn,
];
