import type { Find } from '../core/feature';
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

/** Converts a place to a search result. `where` returns the text after its type, in the present language. */
const toFind = ({ id, name, lat, lng, type }: SeaSeekPoi, where: () => string): Find => ({
  name,
  lat,
  lng,
  about: () => `${textsIn(contentLanguage())(poiTypes[type])} · ${where()}`,
  open: () => openHarbour(id),
});

const builtIn = SEASEEK_POIS.map((poi) => ({
  ...toFind(poi, () => {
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
    .userPOIs.map((poi) => toFind(poi, () => textsIn(contentLanguage())(ownPlaces.own).toLowerCase())),
  ...builtIn,
];
