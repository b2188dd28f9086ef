/*
 * Connects the store of community points to the map's shared places layer. The constant table
 * gives that layer the kinds, zoom limits and short facts, while the component hands over the
 * points, the route action and the card to draw. Mounting the component starts the load, so the
 * layer begins with an empty list and fills when the store does.
 */
import { memo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { markerSizePx } from '../card/markerSize';
import { useReportEmptyView } from '../card/useReportEmptyView';
import { layers } from '../texts';
import { type ActiveCaptainPoi, useCommunityPoints } from './activeCaptain';
import { CommunityCard } from './CommunityCard';
import { addCommunityPoint, COMMUNITY_KINDS } from './communityKinds';
import { useHasCommunityPoints } from './useHasCommunityPoints';

const MIN_ZOOM = 8;

const TABLE: PlaceTable<ActiveCaptainPoi> = {
  title: layers.community,
  kinds: COMMUNITY_KINDS,
  minZoom: MIN_ZOOM,
  // Each step starts at its bound: zoom 9.9 allows 200 points, zoom 10 allows 500 and zoom 14
  // allows 3000.
  atMost: (zoom) => (zoom < 10 ? 200 : zoom < 12 ? 500 : zoom < 14 ? 1500 : 3000),
  sizePx: markerSizePx,
  facts: ({ rating }) => (rating > 0 ? [`★ ${formatNumber(rating, 1)}`] : []),
};

/** Draws the community points: marinas, anchorages, hazards and more that sailors have collected. */
export const ActiveCaptainLayer = memo(() => {
  useHasCommunityPoints(); // loads them
  const pois = useCommunityPoints((s) => s.pois);
  useReportEmptyView(pois, MIN_ZOOM, layers.communityNone);
  return (
    <PlacesLayer table={TABLE} places={pois} addToRoute={addCommunityPoint}>
      {(poi) => <CommunityCard poi={poi} />}
    </PlacesLayer>
  );
});
