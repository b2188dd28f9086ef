import { useEffect, useMemo } from 'react';
import type { LatLng } from '../../common/sphere';
import { formatNumber } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { Empty } from '../core/kit/phases';
import { RowsInSight } from '../core/kit/RowsInSight';
import { openCommunityPoint, openHarbour } from '../harbours/browse/openPlaces';
import { PlaceRow, ROW_PX } from '../harbours/browse/PlaceRow';
import { useCommunityPoints } from '../harbours/community/activeCaptain';
import { COMMUNITY_KINDS } from '../harbours/community/communityKinds';
import { useUserPOIs } from '../harbours/own/useUserPOIs';
import { pilotPlaces } from '../harbours/pilot/pilotPlaces';
import { POI_KINDS } from '../harbours/pilot/poiKinds';
import styles from './catalogue.module.css';
import { along as texts } from './catalogueTexts';
import { findPOIsAlongRoute } from './harboursAlong';
import { NONE_ALONG, useAlongWay } from './useAlongWay';

const HARBOURS = new Set(['port', 'marina', 'anchorage', 'Marina', 'Anchorage']);

/** The known harbours near these ways, in a list and on the chart. Keep the ways the same until they change. */
export function HarboursAlong({ ways }: { ways: readonly (readonly LatLng[])[] }) {
  const t = useText();
  const own = useUserPOIs((s) => s.userPOIs);
  const community = useCommunityPoints((s) => s.pois);
  const found = useMemo(
    () =>
      findPOIsAlongRoute(
        ways,
        [...pilotPlaces(own), ...community].filter(({ kind }) => HARBOURS.has(kind)),
      ),
    [ways, own, community],
  );
  useEffect(() => {
    const places = found.map(({ place }) => place);
    useAlongWay.setState({
      harbours: places.flatMap((place) => ('breadcrumb' in place ? place : [])),
      community: places.flatMap((place) => ('breadcrumb' in place ? [] : place)),
    });
    return () => useAlongWay.setState(NONE_ALONG, true);
  }, [found]);
  if (found.length === 0) return <Empty>{t(texts.none)}</Empty>;
  return (
    <div className={styles.list}>
      <span className={styles.soft}>{t(texts.count, { count: found.length })}</span>
      <RowsInSight items={found} heightPx={ROW_PX}>
        {({ place, distanceNm }) => {
          const isPilot = 'breadcrumb' in place;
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
