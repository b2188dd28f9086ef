/*
 * Shows one photo at a time from the list that the manifest holds for a country or one of its
 * ports. The manifest sits in a shared store and is loaded on mount. The large photo, the
 * thumbnails and the dialog share one index, so a step in the dialog also moves the photo behind
 * it. Photos that turn out to be missing are taken out of the list, and the index is fitted to
 * what remains.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { Dialog } from '../core/kit/Dialog';
import { IconButton } from '../core/kit/IconButton';
import { AssetImage } from '../core/net/AssetImage';
import styles from './countries.module.css';
import { photos as texts } from './countryTexts';
import { loadDestinationsManifest, slugifyPortName, useDestinationPhotos } from './useDestinationPhotos';

interface PhotosProps {
  countryId: string;
  /** Shows photos of this port instead of the country's. */
  port?: string;
  /**
   * Title of the dialog and, with the photo's number, its alternative text: "Name 2".
   */
  name: string;
}

/** Shows the installed photos of a country or port, with thumbnails. A click enlarges one. Renders nothing if there are none. */
export function Photos({ countryId, port, name }: PhotosProps) {
  const t = useText();
  const guide = useDestinationPhotos((s) => s.manifest[countryId]);
  const [missing, setMissing] = useState<ReadonlySet<string>>(new Set());
  const [index, setIndex] = useState(0);
  const [isEnlarged, setIsEnlarged] = useState(false);
  useEffect(() => void loadDestinationsManifest(), []);
  // A port without photos doesn't fall back to the country's; the component then renders nothing.
  const listed = port === undefined ? guide?.images : guide?.ports[slugifyPortName(port)];
  const paths = (listed ?? []).filter((path) => !missing.has(path));
  // Brings the index back into range after a step or when a photo drops out: index 4 of five
  // photos becomes 4 % 4 = 0 once one is missing. `Math.max` prevents a remainder by zero, which
  // would be NaN.
  const shownIndex = index % Math.max(1, paths.length);
  const path = paths[shownIndex];
  if (path === undefined) return null;
  // A missing photo is added to a copy of the latest set, so several that fail at about the same
  // time are all recorded.
  const image = (i: number) => {
    const shownPath = paths[i] ?? path;
    return (
      <AssetImage
        path={shownPath}
        alt={`${name} ${i + 1}`}
        onMissing={() => setMissing((before) => new Set([...before, shownPath]))}
      />
    );
  };
  // Adding the length keeps the index from going negative. With five photos, back from the first
  // gives 0 - 1 + 5 = 4, the last; forward from the last gives 10, which `shownIndex` reduces to
  // 0.
  const step = (by: number) => setIndex(shownIndex + by + paths.length);
  const steps = paths.length > 1 && (
    <figcaption>
      <IconButton icon={ChevronLeft} label={t(texts.previous)} onClick={() => step(-1)} />
      {shownIndex + 1}/{paths.length}
      <IconButton icon={ChevronRight} label={t(texts.next)} onClick={() => step(1)} />
    </figcaption>
  );
  return (
    <>
      <figure className={styles.photo}>
        <button type="button" aria-label={t(texts.enlarge)} onClick={() => setIsEnlarged(true)}>
          {image(shownIndex)}
        </button>
        {steps}
      </figure>
      {paths.length > 1 && (
        <div className={styles.thumbnails}>
          {paths.map((thumbnail, i) => (
            <button key={thumbnail} type="button" aria-pressed={i === shownIndex} onClick={() => setIndex(i)}>
              {image(i)}
            </button>
          ))}
        </div>
      )}
      {isEnlarged && (
        <Dialog title={name} size={1200} onClose={() => setIsEnlarged(false)}>
          <figure className={styles.photo} data-whole>
            {image(shownIndex)}
            {steps}
          </figure>
        </Dialog>
      )}
    </>
  );
}
