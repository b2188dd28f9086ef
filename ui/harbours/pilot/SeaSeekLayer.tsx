import { memo, useMemo } from 'react';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { markerSizePx } from '../card/markerSize';
import { useReportNoneInView } from '../card/useReportNoneInView';
import { useUserPOIs } from '../own/useUserPOIs';
import { layers } from '../texts';
import { PilotCard } from './PilotCard';
import { addPilotPlace, builtInPlaces, type PilotPlace, pilotPlaces } from './pilotPlaces';
import { POI_KINDS } from './poiKinds';

/** Zoom from which all are shown. */
const ALL_FROM_ZOOM = 7;

const TABLE: PlaceTable<PilotPlace> = {
  title: layers.pilotGuide,
  kinds: POI_KINDS,
  minZoom: ALL_FROM_ZOOM,
  atMost: (zoom) => (zoom < 10 ? 200 : zoom < 12 ? 500 : 2000),
  sizePx: markerSizePx,
  label: ({ name }) => name,
};

/** The ports, marinas and anchorages that the program knows by itself, and the sailor's own places. */
export const SeaSeekLayer = memo(() => {
  const own = useUserPOIs((s) => s.userPOIs);
  const places = useMemo(() => pilotPlaces(own), [own]);
  useReportNoneInView(builtInPlaces, ALL_FROM_ZOOM, layers.pilotGuideNone);
  return (
    <PlacesLayer table={TABLE} places={places} addToRoute={addPilotPlace}>
      {(place, close) => <PilotCard place={place} close={close} />}
    </PlacesLayer>
  );
});
