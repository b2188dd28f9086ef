/*
 * Finds harbours, marinas and anchorages near the given paths and lists them with their distance.
 * Built-in places, the sailor's own and community points are searched together, then split into
 * two groups for the `useHarboursAlong` store. The rows use the same result as the store, so the
 * list and the store hold the same places.
 */
import { useEffect, useMemo } from 'react';
import type { LatLng } from '../../common/sphere';
import { formatNumber } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Empty } from '../core/kit/phases';
import { RowsInSight } from '../core/kit/RowsInSight';
import { openCommunityPoint, openHarbour } from '../harbours/browse/openPlaces';
import { PlaceRow, ROW_PX } from '../harbours/browse/PlaceRow';
import { type ActiveCaptainPoi, useCommunityPoints } from '../harbours/community/activeCaptain';
import { COMMUNITY_KINDS } from '../harbours/community/communityKinds';
import { useUserPOIs } from '../harbours/own/useUserPOIs';
import { type PilotPlace, pilotPlaces } from '../harbours/pilot/pilotPlaces';
import { POI_KINDS } from '../harbours/pilot/poiKinds';
import styles from './catalogue.module.css';
import { along as texts } from './catalogueTexts';
import { findPOIsAlongRoute } from './findPOIsAlongRoute';
import { NO_HARBOURS_ALONG, useHarboursAlong } from './useHarboursAlong';

/** Kinds of places to list. Those with a capital letter are kinds of places from the ActiveCaptain community. */
const HARBOUR_KINDS = new Set(['port', 'marina', 'anchorage', 'Marina', 'Anchorage']);

/** Whether a place is built in or the sailor's own, and not from the ActiveCaptain community. */
const isPilotPlace = (place: PilotPlace | ActiveCaptainPoi): place is PilotPlace => 'breadcrumb' in place;

/** A list of the known harbours near some paths, which also shows them on the chart. Memoize `ways`: the search is slow. */
export function HarboursAlong({ ways }: { ways: readonly (readonly LatLng[])[] }) {
  const t = useText();
  const language = useContentLanguage();
  const ownPlaces = useUserPOIs((s) => s.userPOIs);
  const communityPoints = useCommunityPoints((s) => s.pois);
  // Filters by kind before the search, so that the slow part compares fewer places. A new list of
  // own places or community points, or another language, runs the search again, and so does a
  // `ways` array that is new but has equal contents.
  const harbours = useMemo(
    () =>
      findPOIsAlongRoute(
        ways,
        [...pilotPlaces(ownPlaces, language), ...communityPoints].filter(({ kind }) =>
          HARBOUR_KINDS.has(kind),
        ),
      ),
    [ways, ownPlaces, communityPoints, language],
  );
  useEffect(() => {
    const places = harbours.map(({ place }) => place);
    // The `flatMap` calls return either the place or an empty array, which drops the places of the
    // other group and keeps the order.
    useHarboursAlong.setState({
      harbours: places.flatMap((place) => (isPilotPlace(place) ? place : [])),
      community: places.flatMap((place) => (isPilotPlace(place) ? [] : place)),
    });
    // Runs before the next list is written and when the component goes away, so that places of an
    // earlier path don't linger in the store. The `true` replaces the whole state instead of
    // merging into it.
    return () => useHarboursAlong.setState(NO_HARBOURS_ALONG, true);
  }, [harbours]);
  // Must stay below the hooks, because React needs the same hooks in every render. The effect
  // still runs for an empty result and stores two empty lists.
  if (harbours.length === 0) return <Empty>{t(texts.none)}</Empty>;
  return (
    <div className={styles.list}>
      <span className={kit.note}>{t(texts.count, { count: harbours.length })}</span>
      <RowsInSight items={harbours} heightPx={ROW_PX}>
        {({ place, distanceNm }) => {
          // The source of a place decides its table of kinds, its layer and the function that
          // opens it. These must change together, since the ids of the two sources go to different
          // functions.
          const isPilot = isPilotPlace(place);
          return (
            <PlaceRow
              key={place.id}
              place={place}
              kind={isPilot ? POI_KINDS[place.type] : COMMUNITY_KINDS[place.type]}
              layer={isPilot ? 'showSeaSeek' : 'showActiveCaptain'}
              onOpen={() => (isPilot ? openHarbour : openCommunityPoint)(place.id)}
            >
              {t(texts.off, { nm: formatNumber(distanceNm, 1) })}
            </PlaceRow>
          );
        }}
      </RowsInSight>
    </div>
  );
}
