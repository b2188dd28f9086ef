import { haversineNm } from '../../common/sphere';
import type { SearchEntry } from '../core/feature';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { openHarbour } from './browse/openPlaces';
import { countryWithRegion } from './card/countryNames';
import { poiTypes, place as texts } from './harbourTexts';
import { useUserPOIs } from './own/useUserPOIs';
import { isBehindBar } from './pilot/isBehindBar';
import { addPilotPlace, type PilotPlace, pilotPlaces, placeOf } from './pilot/pilotPlaces';
import { spellingsOf } from './spellings';
import { ownPlaces } from './texts';

function toSearchEntry(place: PilotPlace): SearchEntry {
  const { id, name, lat, lng, type, country, region } = place;
  return {
    name,
    ...spellingsOf(place),
    lat,
    lng,
    kind: 'harbour',
    about() {
      const language = contentLanguage();
      const t = textsIn(language);
      const where = country
        ? `${countryWithRegion(country, region, language)} · ${t(texts.approximate).toLowerCase()}`
        : t(ownPlaces.own).toLowerCase();
      const kind = t(poiTypes[type]);
      return [kind, isBehindBar(place) && t(texts.breaks), where].filter(Boolean).join(' · ');
    },
    open: () => openHarbour(id),
    addToRoute: type === 'danger' ? undefined : () => addPilotPlace(place),
  };
}

/** A marina, port and anchorage of one name within this distance are one place to the search. */
const REPEATED_PLACE_NM = 2;

/** Their order of preference: a port's position is often that of its town. */
const KINDS: readonly PilotPlace['type'][] = ['marina', 'anchorage', 'port'];

/** Leaves one entry for each place. */
function withoutRepeats(places: readonly PilotPlace[]): PilotPlace[] {
  const byName = new Map<string, PilotPlace[]>();
  return KINDS.flatMap((kind) => places.filter(({ type }) => type === kind)).filter((place) => {
    const names = new Set([place.name, ...(place.otherNames ?? [])]);
    const isRepeat = [...names].some((name) =>
      byName
        .get(name)
        ?.some(({ lat, lng }) => haversineNm(lat, lng, place.lat, place.lng) <= REPEATED_PLACE_NM),
    );
    if (!isRepeat) for (const name of names) byName.set(name, [...(byName.get(name) ?? []), place]);
    return !isRepeat;
  });
}

const builtIn = {
  en: withoutRepeats(pilotPlaces([], 'en')).map(toSearchEntry),
  fr: withoutRepeats(pilotPlaces([], 'fr')).map(toSearchEntry),
};

/** Returns the sailor's own places and those of the built-in pilot guide, for "Go to" and the search. */
export const findPlaces = () => [
  ...useUserPOIs.getState().userPOIs.map((poi) => toSearchEntry(placeOf(poi))),
  ...builtIn[contentLanguage()],
];
