/*
 * Shows the community points as a list that can be searched, filtered and sorted, or the page of
 * the open one. The open id comes from a shared store, and the rows and the page change it through
 * `openCommunityPoint` and `closePlace`, so list and page never hold a selection of their own. The
 * list gets its filters and orders from two helpers that share one lookup of regions.
 */
import { useMemo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type ContentLanguage, useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { Browser } from '../../core/kit/Browser';
import type { Filter, Order } from '../../core/kit/browsing';
import { type ActiveCaptainPoi, useCommunityPoints } from '../community/activeCaptain';
import { CommunityCard } from '../community/CommunityCard';
import { addCommunityPoint, COMMUNITY_KINDS, cardPlaceOf } from '../community/communityKinds';
import { useEnrichments } from '../enrich/useEnrichments';
import { browser as texts } from '../harbourTexts';
import { AC_REGION_BOXES, acRegionOf } from './communityRegions';
import { closePlace, openCommunityPoint, useOpenPlaces } from './openPlaces';
import { PlacePage } from './PlacePage';
import { PlaceRow, ROW_PX } from './PlaceRow';
import { byDistance, enrichedOrder } from './placeOrders';
import { useCoarseBoatPosition } from './useCoarseBoatPosition';

const LAYER = 'showActiveCaptain';

/**
 * The sidebar's list of community points or, while one is open, its page. The points are places that sailors have recorded in
 * ActiveCaptain. The tab exists only if the user has installed a file with such points.
 */
export function CommunityBrowser() {
  const pois = useCommunityPoints((s) => s.pois);
  const openId = useOpenPlaces((s) => s.community);
  // An id that is no longer among the points finds nothing, and the list is shown instead of a
  // page.
  const open = pois.find(({ id }) => id === openId);
  if (!open) return <CommunityList pois={pois} />;
  return (
    <PlacePage
      key={open.id}
      place={open}
      cardPlace={open.isDanger ? null : cardPlaceOf(open)}
      places={pois}
      kinds={COMMUNITY_KINDS}
      layer={LAYER}
      onBack={() => closePlace('community')}
      onOpen={openCommunityPoint}
      addToRoute={() => addCommunityPoint(open)}
    >
      <CommunityCard poi={open} isPage />
    </PlacePage>
  );
}

type RegionOf = (poi: ActiveCaptainPoi) => string;

/**
 * The ids of the options must equal what `optionOf` returns for a point: region ids for the menu,
 * and the keys of `COMMUNITY_KINDS` for the kinds.
 */
function filtersIn(t: TextLookup, regionOf: RegionOf): Filter<ActiveCaptainPoi>[] {
  return [
    {
      id: 'region',
      label: t(texts.region),
      isMenu: true,
      options: AC_REGION_BOXES.map(({ id, label }) => ({ id, label: t(label) })),
      optionOf: regionOf,
    },
    {
      id: 'kind',
      label: t(texts.kind),
      options: Object.entries(COMMUNITY_KINDS).map(([id, { label, colour }]) => ({
        id,
        label: t(label),
        colour,
      })),
      optionOf: ({ type }) => type,
    },
  ];
}

/**
 * Returns `byName` beside the orders because the caller needs it again, to build the enriched
 * orders.
 */
function ordersIn(
  t: TextLookup,
  language: ContentLanguage,
  regionOf: RegionOf,
): { byName: Order<ActiveCaptainPoi>['compare']; orders: Order<ActiveCaptainPoi>[] } {
  const { compare } = new Intl.Collator(language);
  const regionNames = new Map(AC_REGION_BOXES.map(({ id, label }) => [id, t(label)]));
  // A region without a label sorts and groups under an empty name.
  const regionName = (poi: ActiveCaptainPoi) => regionNames.get(regionOf(poi)) ?? '';
  // A type that `COMMUNITY_KINDS` doesn't know appears under its raw name, so such points still
  // get a group.
  const kindOf = ({ type }: ActiveCaptainPoi) => {
    const kind = COMMUNITY_KINDS[type];
    return kind ? t(kind.label) : type;
  };
  const byName = (a: ActiveCaptainPoi, b: ActiveCaptainPoi) => compare(a.name, b.name);
  const orders: Order<ActiveCaptainPoi>[] = [
    {
      id: 'kind',
      label: t(texts.kind),
      // Compares the translated labels, so the groups follow the alphabet of the language shown.
      // Equal labels give 0, and the name decides.
      compare: (a, b) => compare(kindOf(a), kindOf(b)) || byName(a, b),
      group: kindOf,
    },
    { id: 'name', label: 'A-Z', compare: byName },
    {
      id: 'region',
      label: t(texts.region),
      compare: (a, b) => compare(regionName(a), regionName(b)) || byName(a, b),
      group: regionName,
    },
    {
      id: 'rating',
      label: '★',
      // Best first: for ratings 4.5 and 3 the result is -1.5, which puts 4.5 ahead. Equal ratings,
      // such as two unrated points with 0, fall back to the name.
      compare: (a, b) => b.rating - a.rating || byName(a, b),
      // Makes two groups. They stay in one piece because the order descends, so ratings above 0
      // come before those of 0.
      group: ({ rating }) => t(rating > 0 ? texts.rated : texts.unrated),
    },
  ];
  return { byName, orders };
}

function CommunityList({ pois }: { pois: readonly ActiveCaptainPoi[] }) {
  const t = useText();
  const language = useContentLanguage();
  const from = useCoarseBoatPosition();
  const augmentations = useEnrichments((s) => s.augmentations);
  // Finds the region of a point once per list of points, not at each comparison while sorting. The
  // keys are the point objects themselves, so a new `pois` needs a new map.
  const regions = useMemo(() => new Map(pois.map((poi) => [poi, acRegionOf(poi)])), [pois]);
  const list = useMemo(() => {
    const regionOf = (poi: ActiveCaptainPoi) => regions.get(poi) ?? 'other';
    const { byName, orders } = ordersIn(t, language, regionOf);
    // `ordersIn` builds a fresh array at each call, so adding to it here changes nothing that is
    // shared.
    orders.push(...enrichedOrder(augmentations, byName, t));
    // Sorting by distance is offered only while the boat's position is known.
    if (from) orders.push({ id: 'near', label: t(texts.nearest), compare: byDistance(from) });
    return {
      items: pois,
      filters: filtersIn(t, regionOf),
      orders,
      searchText: ({ name }: ActiveCaptainPoi) => name,
    };
  }, [pois, regions, t, language, from, augmentations]);
  return (
    <Browser
      id="community"
      placeholder={t(texts.searchCommunity)}
      emptyText={t(texts.noCommunity)}
      rowPx={ROW_PX}
      row={(poi) => (
        <PlaceRow
          key={poi.id}
          place={poi}
          kind={COMMUNITY_KINDS[poi.type]}
          layer={LAYER}
          from={from}
          onOpen={() => openCommunityPoint(poi.id)}
        >
          {poi.rating > 0 && `★ ${formatNumber(poi.rating, 1)}`}
        </PlaceRow>
      )}
      {...list}
    />
  );
}
