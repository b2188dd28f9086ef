import { memo, useMemo } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { markerSizePx } from '../card/markerSize';
import { useReportEmptyView } from '../card/useReportEmptyView';
import { useUserPOIs } from '../own/useUserPOIs';
import { layers } from '../texts';
import { PilotCard } from './PilotCard';
import { addPilotPlace, type PilotPlace, pilotPlaces } from './pilotPlaces';
import { POI_KINDS } from './poiKinds';
import { SEASEEK_POIS } from './seaSeekPois';

/** At lower zooms only the sailor's own places are drawn. */
const MIN_ZOOM = 7;

const TABLE: PlaceTable<PilotPlace> = {
  title: layers.pilotGuide,
  kinds: POI_KINDS,
  minZoom: MIN_ZOOM,
  atMost: (zoom) => (zoom < 10 ? 200 : zoom < 12 ? 500 : 2000),
  sizePx: markerSizePx,
  label: ({ name }) => name,
};

/** Draws the ports, marinas and anchorages of SeaSeek, the built-in pilot guide, and the sailor's own places. */
export const SeaSeekLayer = memo(() => {
  const userPOIs = useUserPOIs((s) => s.userPOIs);
  const language = useContentLanguage();
  const places = useMemo(() => pilotPlaces(userPOIs, language), [userPOIs, language]);
  useReportEmptyView(SEASEEK_POIS, MIN_ZOOM, layers.pilotGuideNone);
  return (
    <PlacesLayer table={TABLE} places={places} addToRoute={addPilotPlace}>
      {(place, close) => <PilotCard place={place} close={close} />}
    </PlacesLayer>
  );
});
