import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { AssetImage } from '../core/net/AssetImage';
import styles from './countries.module.css';
import { photos as texts } from './countryTexts';
import { loadDestinationsManifest, slugifyPortName, useDestinationPhotos } from './useDestinationPhotos';

interface PhotosProps {
  countryId: string;
  /** Shows photos of this port instead of the country's. */
  port?: string;
  name: string;
}

/** Shows the installed photos of a country or port, one at a time. Renders nothing if there are none. */
export function Photos({ countryId, port, name }: PhotosProps) {
  const t = useText();
  const guide = useDestinationPhotos((s) => s.manifest[countryId]);
  const [missing, setMissing] = useState<ReadonlySet<string>>(new Set());
  const [index, setIndex] = useState(0);
  useEffect(() => void loadDestinationsManifest(), []);
  const listed = port === undefined ? guide?.images : guide?.ports[slugifyPortName(port)];
  const paths = (listed ?? []).filter((path) => !missing.has(path));
  const shownIndex = index % Math.max(1, paths.length);
  const path = paths[shownIndex];
  if (path === undefined) return null;
  const step = (by: number) => setIndex(shownIndex + by + paths.length);
  return (
    <figure className={styles.photo}>
      <AssetImage
        path={path}
        alt={`${name} ${shownIndex + 1}`}
        onMissing={() => setMissing(new Set([...missing, path]))}
      />
      {paths.length > 1 && (
        <figcaption>
          <IconButton icon={ChevronLeft} label={t(texts.previous)} onClick={() => step(-1)} />
          {shownIndex + 1}/{paths.length}
          <IconButton icon={ChevronRight} label={t(texts.next)} onClick={() => step(1)} />
        </figcaption>
      )}
    </figure>
  );
}
