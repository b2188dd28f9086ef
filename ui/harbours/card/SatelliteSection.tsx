import { Button } from '@mantine/core';
import { ExternalLink, Satellite } from 'lucide-react';
import { useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { service } from '../../core/net/services';
import { place as texts } from '../harbourTexts';
import styles from './card.module.css';
import { markSatelliteShown, satImageExportUrl, wasSatelliteShown } from './satelliteView';

/** Satellite view of a place: a picture in the card that opens on demand, and a link to Google Earth. */
export function SatelliteSection({ place }: { place: CardPlace }) {
  const t = useText();
  const [isOpen, setIsOpen] = useState(() => wasSatelliteShown(place));
  const toggle = () => {
    if (!isOpen) markSatelliteShown(place);
    setIsOpen(!isOpen);
  };
  const globe = service('googleEarth').url;
  return (
    <>
      <div className={styles.pair}>
        <Button leftSection={<Satellite size={16} aria-hidden />} aria-pressed={isOpen} onClick={toggle}>
          {t(texts.satellite)}
        </Button>
        {globe && (
          <Button
            component="a"
            href={`${globe}/web/@${place.lat},${place.lng},0a,1000d,35y,0h,60t,0r`}
            target="_blank"
            rel="noreferrer"
            rightSection={<ExternalLink size={16} aria-hidden />}
          >
            {t(texts.globe)}
          </Button>
        )}
      </div>
      {isOpen && <SatellitePicture position={place} name={place.name} />}
    </>
  );
}

/**
 * Load state of the picture. It is first requested with CORS, so that the service worker can cache it. If the server refuses
 * CORS, it is requested again without: it appears, but isn't cached.
 */
type Load = 'withCors' | 'withoutCors' | 'ready' | 'failed';

function SatellitePicture({ position, name }: { position: LatLng; name: string }) {
  const t = useText();
  const [load, setLoad] = useState<Load>('withCors');
  if (load === 'failed') return <div className={kit.note}>{t(texts.satelliteFailed)}</div>;
  return (
    <figure className={styles.satellite}>
      <img
        key={load === 'withoutCors' ? 'withoutCors' : 'withCors'}
        src={satImageExportUrl(position)}
        crossOrigin={load === 'withoutCors' ? undefined : 'anonymous'}
        alt={t(texts.satelliteView, { name })}
        onLoad={() => setLoad(load === 'withoutCors' ? 'withoutCors' : 'ready')}
        onError={() => setLoad(load === 'withCors' ? 'withoutCors' : 'failed')}
      />
      <span className={styles.centre} />
      <figcaption>
        {load === 'withCors' ? t(texts.satelliteLoading) : service('worldImagery').name}
      </figcaption>
    </figure>
  );
}
