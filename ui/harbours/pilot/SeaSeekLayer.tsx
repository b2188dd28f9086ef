import { Group } from '@mantine/core';
import { Pencil, Trash2 } from 'lucide-react';
import { memo, useMemo } from 'react';
import type { CardPlace } from '../../core/feature';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Chip } from '../../core/kit/signals';
import { AboutPlace } from '../../core/map/places/AboutPlace';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { AssetPicture } from '../card/AssetPicture';
import styles from '../card/card.module.css';
import { markerSizePx } from '../card/markerSize';
import { useTellNone } from '../card/useTellNone';
import { Where } from '../card/Where';
import { place as texts } from '../harbourTexts';
import { changeNotes } from '../own/useNewPoi';
import { useUserPOIs } from '../own/useUserPOIs';
import { layers, ownPlaces } from '../texts';
import { POI_KINDS } from './poiKinds';
import type { PoiType, SeaSeekPoi } from './seaSeekPoi';
import { type BuiltInPoi, SEASEEK_POIS } from './seaSeekPois';

type PilotPlace = Place & (BuiltInPoi | SeaSeekPoi);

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

const CARD_KINDS: Partial<Record<PoiType, CardPlace['kind']>> = {
  port: 'port',
  marina: 'marina',
  anchorage: 'anchorage',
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
  useTellNone(builtIn, ALL_FROM_ZOOM, layers.pilotGuideNone);
  return (
    <PlacesLayer table={TABLE} places={places} addToRoute={addToRoute}>
      {(place, close) => <PilotCard place={place} close={close} />}
    </PlacesLayer>
  );
});

function PilotCard({ place, close }: { place: PilotPlace; close: () => void }) {
  const t = useText();
  const language = useContentLanguage();
  const { id, lat, lng, name, type, descriptionEn, descriptionFr, images } = place;
  const notes = language === 'fr' ? descriptionFr || descriptionEn : descriptionEn || descriptionFr;
  const code = 'country' in place ? place.country : undefined;
  const country = code && new Intl.DisplayNames(language, { type: 'region' }).of(code);
  const remove = () => {
    close();
    useUserPOIs.getState().deletePOI(id);
  };
  return (
    <>
      <Where
        at={place}
        action={
          place.isOwn && (
            <Group gap={0} wrap="nowrap">
              <IconButton icon={Pencil} label={t(ownPlaces.changeNotes)} onClick={() => changeNotes(place)} />
              <IconButton icon={Trash2} label={t(ownPlaces.delete)} onClick={remove} />
            </Group>
          )
        }
      >
        {country || t(ownPlaces.own)}
      </Where>
      {country && (
        <div className={styles.origin}>
          <Chip signal="warn">{t(texts.approximate)}</Chip>
          <div className={styles.soft}>{t(type === 'port' ? texts.fromPortList : texts.byHand)}</div>
        </div>
      )}
      {notes && <div className={styles.notes}>{notes}</div>}
      {images[0] && <AssetPicture path={images[0]} name={name} />}
      <AboutPlace place={{ lat, lng, name, kind: CARD_KINDS[type] ?? 'other', country: code }} />
    </>
  );
}
