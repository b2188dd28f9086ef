/*
 * Builds the search entries of all passages and voyages once, when the module loads, and gives the
 * same array to each search. The entries outlive a change of the content language, so `name` is a
 * getter and `about` a function, and both read the language at the moment of use. `otherNames`
 * holds English and French names from the start, so either language finds an entry.
 */
import type { SearchEntry } from '../core/feature';
import { contentLanguage } from '../core/i18n/language';
import { seasonText } from '../core/i18n/seasons';
import { textsIn } from '../core/i18n/texts';
import { ROUTE_REGIONS } from '../geo/climate/routeRegions';
import { catalogue as texts } from './catalogueTexts';
import { routeName, voyageName } from './names';
import { type CruisingRoute, DAVIVUS, type DavivuPlan, ROUTES, routesOf } from './passages';
import { placeName } from './placeNames';
import { selectCatalogRoute, selectDavivu } from './selectCatalogRoute';
import { recommendedTime } from './voyageLegs';

/** Position of a passage without waypoints. */
const NOWHERE = { lat: 0, lng: 0 };

function entryOfRoute(route: CruisingRoute): SearchEntry {
  const { id, bestTime, region, variants } = route;
  const { lat, lng } = variants[0]?.waypoints[0] ?? NOWHERE;
  const names = (['en', 'fr'] as const).map((language) => routeName(route, textsIn(language)));
  // Every variant counts, since variants may begin or end at different places. Each gives its two
  // ends as stored and in French; variants that share both ends repeat these strings, and the
  // `Set` below drops the repeats.
  const ends = variants.flatMap(({ waypoints }) => {
    const from = waypoints[0]?.name ?? '';
    const to = waypoints.at(-1)?.name ?? '';
    return [`${from} ${to}`, `${placeName(from, 'fr')} ${placeName(to, 'fr')}`];
  });
  return {
    get name() {
      return routeName(route, textsIn(contentLanguage()));
    },
    otherNames: [...new Set([id, ...names, ...ends])],
    lat,
    lng,
    kind: 'passage',
    regions: [region, ROUTE_REGIONS[region].label[1]],
    about: () => `${textsIn(contentLanguage())(texts.passage)} · ${seasonText(bestTime, contentLanguage())}`,
    choose: () => selectCatalogRoute(id),
  };
}

/** The entry of a voyage, a chain of passages. The code calls it a "davivu". */
function entryOfVoyage(plan: DavivuPlan): SearchEntry {
  // A voyage is placed at the start of its first passage, by that passage's first variant.
  const { lat, lng } = routesOf(plan)[0]?.variants[0]?.waypoints[0] ?? NOWHERE;
  return {
    get name() {
      return voyageName(plan, textsIn(contentLanguage()));
    },
    otherNames: [plan.id, ...(['en', 'fr'] as const).map((language) => voyageName(plan, textsIn(language)))],
    lat,
    lng,
    kind: 'passage',
    about: () =>
      `${textsIn(contentLanguage())(texts.voyage)} · ${seasonText(recommendedTime(plan), contentLanguage())}`,
    choose: () => selectDavivu(plan.id),
  };
}

const searchEntries = [...ROUTES.map(entryOfRoute), ...DAVIVUS.map(entryOfVoyage)];

/** Returns all passages and voyages for the search. A passage is also found by the places where it begins and ends. */
export const findPassages = () => searchEntries;
