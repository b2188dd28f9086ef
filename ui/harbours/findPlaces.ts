import type { SearchEntry } from '../core/feature';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { openHarbour } from './browse/openPlaces';
import { countryNames } from './card/countryNames';
import { poiTypes, place as texts } from './harbourTexts';
import { useUserPOIs } from './own/useUserPOIs';
import { addPilotPlace, type PilotPlace, pilotPlaces, placeOf } from './pilot/pilotPlaces';
import { ownPlaces } from './texts';

function toSearchEntry(place: PilotPlace): SearchEntry {
  const { id, name, otherNames, lat, lng, type, country } = place;
  return {
    name,
    otherNames,
    lat,
    lng,
    isHarbour: true,
    about() {
      const language = contentLanguage();
      const t = textsIn(language);
      const where = country
        ? `${countryNames(language).of(country)} · ${t(texts.approximate).toLowerCase()}`
        : t(ownPlaces.own).toLowerCase();
      return `${t(poiTypes[type])} · ${where}`;
    },
    open: () => openHarbour(id),
    addToRoute: type === 'danger' ? undefined : () => addPilotPlace(place),
  };
}

const builtIn = {
  en: pilotPlaces([], 'en').map(toSearchEntry),
  fr: pilotPlaces([], 'fr').map(toSearchEntry),
};

/** Returns the sailor's own places and those of the built-in pilot guide, for "Go to" and the search. */
export const findPlaces = () => [
  ...useUserPOIs.getState().userPOIs.map((poi) => toSearchEntry(placeOf(poi))),
  ...builtIn[contentLanguage()],
];
