import { Anchor, MapPin, Sailboat, Ship, Trash2, TriangleAlert, Waves } from 'lucide-react';
import { memo, useMemo } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Chip } from '../../core/kit/signals';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../card/card.module.css';
import { FromAbove } from '../card/FromAbove';
import { markerSizePx } from '../card/markerSize';
import { useUserPOIs } from '../own/useUserPOIs';
import { layers, ownPlaces, poiTypes, place as texts } from '../texts';
import { formatDegMin, type PoiType, type SeaSeekPoi } from './seaSeekPoi';
import { type BuiltInPoi, SEASEEK_POIS } from './seaSeekPois';

type PilotPlace = Place & (BuiltInPoi | SeaSeekPoi);

const TABLE: PlaceTable<PilotPlace> = {
  title: layers.pilotGuide,
  kinds: {
    port: { label: poiTypes.port, colour: '#fb923c', icon: Ship },
    marina: { label: poiTypes.marina, colour: '#60a5fa', icon: Sailboat },
    anchorage: { label: poiTypes.anchorage, colour: '#4ade80', icon: Anchor },
    diving: { label: poiTypes.diving, colour: '#c084fc', icon: Waves },
    danger: { label: poiTypes.danger, colour: '#f87171', icon: TriangleAlert },
    poi: { label: poiTypes.poi, colour: '#94a3b8', icon: MapPin },
  } satisfies Record<PoiType, unknown>,
  minZoom: 7,
  atMost: (zoom) => (zoom < 10 ? 200 : zoom < 12 ? 500 : 2000),
  sizePx: markerSizePx,
  label: ({ name }) => name,
};

const placeOf = <T extends SeaSeekPoi>(poi: T) => ({
  ...poi,
  kind: poi.type,
  isOwn: poi.isUserCreated === true,
});
const builtIn: readonly PilotPlace[] = SEASEEK_POIS.map(placeOf);

function addToRoute({ id, name, lat, lng, isOwn }: PilotPlace) {
  useUserRoutes.getState().addSeaSeekWaypoint({ id, name, lat, lng, isApproximate: !isOwn });
}

/** The ports, marinas and anchorages that the program knows by itself, and the sailor's own places. */
export const SeaSeekLayer = memo(() => {
  const own = useUserPOIs((s) => s.userPOIs);
  const places = useMemo(() => [...builtIn, ...own.map(placeOf)], [own]);
  return (
    <PlacesLayer table={TABLE} places={places} addToRoute={addToRoute}>
      {(place, close) => <PilotCard key={place.id} place={place} close={close} />}
    </PlacesLayer>
  );
});

function PilotCard({ place, close }: { place: PilotPlace; close: () => void }) {
  const t = useText();
  const language = useContentLanguage();
  const { id, name, type, lat, lng, descriptionEn, descriptionFr } = place;
  const notes = language === 'fr' ? descriptionFr || descriptionEn : descriptionEn || descriptionFr;
  const country = 'country' in place && new Intl.DisplayNames(language, { type: 'region' }).of(place.country);
  const remove = () => {
    close();
    useUserPOIs.getState().deletePOI(id);
  };
  return (
    <>
      <div className={styles.where}>
        <div>
          {country || t(ownPlaces.own)}
          <br />
          {formatDegMin(lat, true, language)} {formatDegMin(lng, false, language)}
        </div>
        {place.isOwn && <IconButton icon={Trash2} label={t(ownPlaces.delete)} onClick={remove} />}
      </div>
      {country && (
        <div className={styles.origin}>
          <Chip signal="warn">{t(texts.approximate)}</Chip>
          <div className={styles.soft}>{t(type === 'port' ? texts.fromPortList : texts.byHand)}</div>
        </div>
      )}
      {notes && <div className={styles.notes}>{notes}</div>}
      <FromAbove at={place} name={name} />
    </>
  );
}
