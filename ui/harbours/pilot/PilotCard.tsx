import { PanelRightOpen, Pencil, Trash2 } from 'lucide-react';
import { useContentLanguage } from '../../core/i18n/language';
import { textsIn, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Chip } from '../../core/kit/signals';
import { AboutPlace, FirstAboutPlace } from '../../core/map/places/AboutPlace';
import { openHarbour } from '../browse/openPlaces';
import { AssetPicture } from '../card/AssetPicture';
import styles from '../card/card.module.css';
import { countryNames } from '../card/countryNames';
import { PlaceHeader } from '../card/PlaceHeader';
import { Enrichment } from '../enrich/Enrichment';
import { Notes } from '../enrich/Notes';
import { poiTypes, place as texts } from '../harbourTexts';
import { harbourOsmSummary } from '../osm/harbourGuide';
import { PortGuide } from '../osm/PortGuide';
import { useHarbourRecord } from '../osm/useHarbourRecord';
import { editNotes } from '../own/useNewPoi';
import { useUserPOIs } from '../own/useUserPOIs';
import { ownPlaces } from '../texts';
import { VhfChannels } from '../vhf/VhfChannels';
import { cardPlaceOf, type PilotPlace } from './pilotPlaces';

interface PilotCardProps {
  place: PilotPlace;
  close: () => void;
  /** Shown on the place's page in the sidebar, with more details than in the chart's popup. */
  isPage?: boolean;
}

/** The card of a built-in place, or of one of the sailor's own. */
export function PilotCard({ place, close, isPage }: PilotCardProps) {
  const t = useText();
  const language = useContentLanguage();
  const { id, name, type, country, descriptionEn, descriptionFr, images } = place;
  const notesInLanguage = language === 'fr' ? descriptionFr : descriptionEn;
  const notes = notesInLanguage || descriptionFr || descriptionEn;
  const record = useHarbourRecord(place);
  const isHarbour = type === 'port' || type === 'marina';
  const pictures = isPage ? images : images.slice(0, 1);
  const remove = () => {
    close();
    useUserPOIs.getState().deletePOI(id);
  };
  return (
    <>
      <PlaceHeader
        position={place}
        action={
          <>
            {!isPage && (
              <IconButton icon={PanelRightOpen} label={t(texts.openPage)} onClick={() => openHarbour(id)} />
            )}
            {place.isOwn && (
              <>
                <IconButton icon={Pencil} label={t(ownPlaces.changeNotes)} onClick={() => editNotes(place)} />
                <IconButton icon={Trash2} label={t(ownPlaces.delete)} onClick={remove} />
              </>
            )}
          </>
        }
      >
        {country ? countryNames(language).of(country) : t(ownPlaces.own)}
      </PlaceHeader>
      {!isPage && <FirstAboutPlace place={cardPlaceOf(place)} />}
      {country && (
        <div className={styles.origin}>
          <Chip signal="warn">{t(texts.approximate)}</Chip>
          <div className={kit.note}>{t(type === 'port' ? texts.fromPortList : texts.byHand)}</div>
        </div>
      )}
      {notes && <Notes text={notes} isForeign={!notesInLanguage} />}
      {pictures.map((path) => (
        <AssetPicture key={path} path={path} name={name} />
      ))}
      <AboutPlace place={cardPlaceOf(place)} />
      {isPage && isHarbour && <VhfChannels place={place} record={record} />}
      {isPage && record && <PortGuide harbour={record} />}
      {type !== 'danger' && (
        <Enrichment
          place={{
            ...place,
            kind: textsIn('en')(poiTypes[type]),
            where: country ? (countryNames('en').of(country) ?? '') : '',
            guide: [notes, record && harbourOsmSummary(record)].filter(Boolean).join('\n'),
          }}
        />
      )}
    </>
  );
}
