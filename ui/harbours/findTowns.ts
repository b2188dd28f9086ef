import coastTowns from '../../data/coastTowns.json';
import { breather } from '../core/breather';
import type { Finder, SearchEntry } from '../core/feature';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { namesOf } from '../core/searchByName';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { openTown } from './browse/openPlaces';
import { countryWithRegion } from './card/countryNames';
import { place as texts } from './harbourTexts';
import { otherNamesOf } from './pilot/portNames';
import { spellingsOf } from './spellings';

/** Converts a line of the table: "Falmouth;41552;-70615;4e3;;Massachusetts", "Genève;46202;6146;2e5;Genève,Geneva". */
function toSearchEntry(country: string, line: string): SearchEntry {
  const [name = '', lat, lng, population = '', translations, region] = line.split(';');
  const position = { lat: Number(lat) / 1000, lng: Number(lng) / 1000 };
  const otherNames = [...otherNamesOf(country, name), ...(translations ? translations.split(',') : [])];
  return {
    name,
    ...spellingsOf({ name, otherNames, country, region }),
    ...position,
    kind: 'town',
    population: Number(population),
    about() {
      const language = contentLanguage();
      return `${countryWithRegion(country, region, language)} · ${textsIn(language)(texts.coastTown)}`;
    },
    open: () => openTown({ name, ...position, country, region }),
    addToRoute: () => useUserRoutes.getState().addNamedWaypoint(name, position.lat, position.lng, true),
  };
}

async function readTowns(): Promise<SearchEntry[]> {
  const yieldToPage = breather();
  const entries: SearchEntry[] = [];
  for (const [country, lines] of Object.entries(coastTowns)) {
    for (const line of lines.split('\n')) {
      const entry = toSearchEntry(country, line);
      namesOf(entry); // normalises the name now, so that the first search isn't slow
      entries.push(entry);
      await yieldToPage();
    }
  }
  return entries;
}

let towns: Promise<SearchEntry[]> | undefined;

/**
 * Loads the towns on the coasts, once, for the search and "Go to". They only help to find a name: a town needn't have a harbour, so
 * nothing else offers them.
 */
export async function loadTowns(): Promise<Finder> {
  towns ??= readTowns();
  const entries = await towns;
  return () => entries;
}
