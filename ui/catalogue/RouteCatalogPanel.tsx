/*
 * Shows either the searchable list of passages or the page of the selected one, depending on the
 * id in the selection store. The panel computes the scores and hands them to whichever of the two
 * it draws. The list turns the fixed ROUTES into items and gives them to CatalogueList with the
 * oceans and sort orders; opening an item calls selectCatalogRoute.
 */
import { BotMessageSquare } from 'lucide-react';
import { useEffect, useMemo } from 'react';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { isInSeason, monthName } from '../core/i18n/seasons';
import { type TextLookup, textsIn, useText } from '../core/i18n/texts';
import type { Order } from '../core/kit/browsing';
import { IconButton } from '../core/kit/IconButton';
import { ASK_AGENT, askAgent } from '../core/session/askAgent';
import { useMonth } from '../core/session/useMonth';
import { namesOf } from '../countries/destinations';
import { ROUTE_REGIONS } from '../geo/climate/routeRegions';
import { ensureClimatologyLoaded, useClimatology } from '../geo/climate/useClimatology';
import { activePolar, usePolarSelection } from '../routing/polar/usePolarSelection';
import { type CatalogueItem, CatalogueList } from './CatalogueList';
import { dangers, tags, catalogue as texts } from './catalogueTexts';
import { routeName } from './names';
import { PassagePage } from './PassagePage';
import { type CruisingRoute, dangersOf, findRouteById, ROUTES } from './passages';
import { placeName } from './placeNames';
import { relatedCountries } from './relatedRoutes';
import { computeRouteScores } from './routeScore';
import { selectCatalogRoute } from './selectCatalogRoute';
import { useSelectedPassageRoute } from './useSelectedPassageRoute';

/**
 * The number itself is kept for sorting, since the item's parts field holds only a translated
 * text.
 */
interface PassageItem extends CatalogueItem {
  variantCount: number;
}

/** Returns the passages' scores for the month in the top bar, by id; empty until the climate data is loaded. */
function useRouteScores() {
  const month = useMonth((s) => s.month);
  const polar = usePolarSelection(activePolar);
  const climatology = useClimatology((s) => s.climatology);
  // Starts loading on mount. The void makes the effect return undefined, because React would take
  // any other return value for a clean-up. The result arrives through the store, which makes the
  // memo below run again.
  useEffect(() => void ensureClimatologyLoaded(), []);
  // Scoring goes through the whole of ROUTES, so it is repeated only when month, polar or climate
  // data change. The empty Map lets callers use get before the data is there.
  return useMemo(
    () => (climatology ? computeRouteScores(ROUTES, month, polar, climatology) : new Map()),
    [month, polar, climatology],
  ) as ReturnType<typeof computeRouteScores>;
}

/** Returns the text that the search looks through: names and countries in both languages, tags and dangers. */
function searchedTextOf(route: CruisingRoute): string {
  // Takes the first and last waypoint of each variant. A variant without waypoints gives
  // undefined, which the next line drops, and the Set merges ends that variants share.
  const ends = route.variants.flatMap(({ waypoints }) => [waypoints[0]?.name, waypoints.at(-1)?.name]);
  const places = [...new Set(ends)].flatMap((name) => (name ? [name, placeName(name, 'fr')] : []));
  const names = (['en', 'fr'] as const).flatMap((language) => {
    const t = textsIn(language);
    return [
      routeName(route, t),
      t(ROUTE_REGIONS[route.region].label),
      ...route.tags.map((tag) => t(tags[tag])),
      ...dangersOf(route).map((danger) => t(dangers[danger])),
    ];
  });
  return [route.id, ...names, ...places, ...relatedCountries(route).flatMap(namesOf)].join(' / ');
}

/**
 * Built once on loading the module. It holds both languages already, so a change of language does
 * not require a new one.
 */
const searchedTexts = new Map(ROUTES.map((route) => [route.id, searchedTextOf(route)]));

/** The tab "Passages": the list, or the page of the chosen passage. */
export function RouteCatalogPanel() {
  const route = findRouteById(useSelectedPassageRoute((s) => s.selectedRouteId));
  const scores = useRouteScores();
  // The key gives each passage a fresh page, without state left from the one before. A passage
  // with no score yet is passed on as null.
  if (route) return <PassagePage key={route.id} route={route} score={scores.get(route.id) ?? null} />;
  return <PassageList scores={scores} />;
}

/**
 * The region's key becomes the option's id, the same value that each item carries as its ocean.
 */
const oceanOptions = (t: TextLookup) =>
  Object.entries(ROUTE_REGIONS).map(([id, { label, color }]) => ({ id, label: t(label), colour: color }));

/**
 * Builds the sort orders for CatalogueList. Without a score, a passage ranks 0 in season, -1 out
 * of season and -2 in the storm season. Storms are tested first, so a passage that is in both
 * seasons gets -2. A total of 0 counts as a score, because ?? replaces only null and undefined.
 */
function sortOrders(t: TextLookup, language: ContentLanguage, month: number): Order<PassageItem>[] {
  // Passages without a score go last: those in season first, those in the storm season at the very end.
  const rankOf = ({ score, season, storms }: PassageItem) =>
    score?.total ?? (isInSeason(storms, month) ? -2 : isInSeason(season, month) ? 0 : -1);
  const byName = (a: CatalogueItem, b: CatalogueItem) => a.name.localeCompare(b.name, language);
  return [
    {
      id: 'score',
      label: t(texts.byScore, { month: monthName(month, language) }),
      // Subtracting a from b puts the highest rank first. Equal ranks give 0, which is falsy, so
      // the name decides.
      compare: (a, b) => rankOf(b) - rankOf(a) || byName(a, b),
    },
    { id: 'name', label: 'A → Z', compare: byName },
    {
      id: 'distance',
      label: t(texts.byDistance),
      compare: (a, b) => b.distanceNm - a.distanceNm || byName(a, b),
    },
    {
      id: 'ways',
      label: t(texts.byVariants),
      compare: (a, b) => b.variantCount - a.variantCount || byName(a, b),
    },
  ];
}

function PassageList({ scores }: { scores: ReturnType<typeof useRouteScores> }) {
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const items = useMemo(
    () =>
      ROUTES.map((route): PassageItem => {
        const { id, region, bestTime, tropicalStorms, variants } = route;
        // The distance is that of the longest variant: 900 and 1200 miles give 1200. The leading 0
        // keeps Math.max from returning -Infinity when there are no variants.
        return {
          id,
          name: routeName(route, t),
          ocean: region,
          season: bestTime,
          storms: tropicalStorms ?? [],
          dangers: dangersOf(route),
          distanceNm: Math.max(0, ...variants.map(({ distanceNm }) => distanceNm)),
          parts: variants.length > 1 ? t(texts.ways, { count: variants.length }) : '',
          variantCount: variants.length,
          score: scores.get(id),
          searchedText: searchedTexts.get(id) ?? '',
        };
      }),
    [scores, t],
  );
  const oceans = useMemo(() => oceanOptions(t), [t]);
  // The month is needed for the label and for the rank of passages without a score, so the order
  // follows it even while the climate data is loading.
  const orders = useMemo(() => sortOrders(t, language, month), [t, language, month]);
  return (
    <CatalogueList
      id="passages"
      placeholder={t(texts.searchPassages)}
      none={t(texts.noPassages)}
      items={items}
      oceans={oceans}
      orders={orders}
      onOpen={({ id }) => selectCatalogRoute(id)}
      beside={(text) => (
        <IconButton icon={BotMessageSquare} label={t(ASK_AGENT)} size={36} onClick={() => askAgent(text)} />
      )}
    />
  );
}
