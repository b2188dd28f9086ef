import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { useZoom } from '../../core/map/useChartView';
import { useOverlays } from '../../core/session/overlays';
import { markerSizePx } from '../../harbours/card/markerSize';
import type { ActiveCaptainPoi } from '../../harbours/community/activeCaptain';
import { CommunityCard } from '../../harbours/community/CommunityCard';
import { addCommunityPoint, COMMUNITY_KINDS } from '../../harbours/community/communityKinds';
import { PilotCard } from '../../harbours/pilot/PilotCard';
import { addPilotPlace, type PilotPlace } from '../../harbours/pilot/pilotPlaces';
import { POI_KINDS } from '../../harbours/pilot/poiKinds';
import { tabs } from '../texts';
import { useHarboursAlong } from '../useHarboursAlong';

/** Size of the marks. They are smaller when zoomed out, where they would otherwise hide the passage. */
const sizePx = (zoom: number) => (zoom < 6 ? 14 : markerSizePx(zoom));

/** Minimum zooms of the layers with SeaSeek, the built-in pilot guide, and ActiveCaptain, the points that sailors describe. */
const PILOT_FROM_ZOOM = 7;
const COMMUNITY_FROM_ZOOM = 8;

const HARBOURS: PlaceTable<PilotPlace> = { title: tabs.harboursAlong, kinds: POI_KINDS, sizePx };
const COMMUNITY: PlaceTable<ActiveCaptainPoi> = { title: tabs.harboursAlong, kinds: COMMUNITY_KINDS, sizePx };

/** Map layer: the harbours listed by the `<HarboursAlong>` view, unless the layers of harbours already show them. */
export function HarboursAlongLayer() {
  const { harbours, community } = useHarboursAlong();
  const showSeaSeek = useOverlays((s) => s.showSeaSeek);
  const showActiveCaptain = useOverlays((s) => s.showActiveCaptain);
  const zoom = useZoom();
  return (
    <>
      {!(showSeaSeek && zoom >= PILOT_FROM_ZOOM) && (
        <PlacesLayer table={HARBOURS} places={harbours} addToRoute={addPilotPlace}>
          {(place, close) => <PilotCard place={place} close={close} />}
        </PlacesLayer>
      )}
      {!(showActiveCaptain && zoom >= COMMUNITY_FROM_ZOOM) && community.length > 0 && (
        <PlacesLayer table={COMMUNITY} places={community} addToRoute={addCommunityPoint}>
          {(poi) => <CommunityCard poi={poi} />}
        </PlacesLayer>
      )}
    </>
  );
}
