/*
 * Lets the user request a text about a place and shows it with pictures from the web. The stream
 * comes from the augmentation module, which puts its pictures into the enrichment store itself,
 * while the finished text is stored through the keep callback here. Both are then read back from
 * the store by the place's id. That is why pictures can appear before the first words, and why a
 * saved text shows without a new request.
 */
import { Button } from '@mantine/core';
import { Download, Sparkles, X } from 'lucide-react';
import { useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Failed, Waiting } from '../../core/kit/phases';
import { StateMark } from '../../core/kit/signals';
import { desktopBridge } from '../../core/net/desktopBridge';
import { isPublicAddress } from '../../core/net/isPublicAddress';
import { useHostStatus } from '../../core/net/useHostStatus';
import { useModelText } from '../../core/net/useModelText';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../../core/settings/settings';
import styles from '../card/card.module.css';
import { enrichment as texts } from '../harbourTexts';
import { type PlaceToEnrich, streamPOIAugmentation } from './augmentation';
import { setAugmentation, setPoiWebImages, useEnrichments } from './useEnrichments';
import type { WebImage } from './webSearch';

/**
 * One shared array, so that a place without pictures has the same value at each render.
 */
const NO_IMAGES: readonly WebImage[] = [];

/** A language model's text about a place, with pictures from the web, and a button that generates it. */
export function Enrichment({ place }: { place: PlaceToEnrich }) {
  const t = useText();
  const language = useContentLanguage();
  const { id } = place;
  // An empty string stands both for a text that was never written and for one that was cleared.
  const savedText = useEnrichments((s) => s.augmentations[id]) ?? '';
  const images = useEnrichments((s) => s.webImages[id]) ?? NO_IMAGES;
  // The text is requested in the current content language, but saved under the place's id alone. A
  // saved text therefore stays as it is when the language changes.
  const { canWrite, phase, text, write } = useModelText(id, {
    read: () => savedText,
    write: (signal) => streamPOIAugmentation(place, language, signal),
    keep: (written) => setAugmentation(id, written),
  });
  const isWriting = phase === 'writing';
  // While writing, the stream replaces the saved text on screen. Otherwise the store decides, so
  // clearing takes effect at once.
  const shownText = isWriting ? text : savedText;
  // Both have to be emptied, because the section stays visible as long as either a text or a
  // picture is left.
  const clear = () => {
    setAugmentation(id, '');
    setPoiWebImages(id, []);
  };
  return (
    <>
      {canWrite && (
        <Button leftSection={<Sparkles size={16} aria-hidden />} disabled={isWriting} onClick={write}>
          {t(isWriting ? texts.enriching : texts.enrich)}
        </Button>
      )}
      {canWrite && <SearchEngineOffer />}
      {isWriting && !text && <Waiting>{t(texts.enriching)}</Waiting>}
      {phase === 'failed' && <Failed title={t(texts.failed)} onRetry={write} />}
      {phase === 'written' && !savedText && <div className={kit.note}>{t(texts.noSource)}</div>}
      {(shownText || images.length > 0) && (
        <Section
          title={t(texts.title)}
          note={!isWriting && <IconButton icon={X} label={t(texts.clear)} onClick={clear} />}
        >
          <AiMarkdownText text={shownText} />
          <div className={styles.pictures}>
            {images.map((image) => (
              <WebPicture key={image.img_src} image={image} />
            ))}
          </div>
          <div className={kit.note}>{t(texts.disclaimer)}</div>
        </Section>
      )}
    </>
  );
}

/** Offers to install the desktop program's own search engine, unless the settings name another one. */
function SearchEngineOffer() {
  const t = useText();
  const engine = desktopBridge()?.searxng;
  const status = useHostStatus(engine);
  const configuredEndpoint = useSetting(SETTINGS_STORAGE_KEYS.searxngEndpoint);
  // The engine is undefined where no desktop bridge offers one, and its status may not be known
  // yet. In those cases, or with an endpoint in the settings, there is nothing to offer.
  if (configuredEndpoint || !engine || !status) return null;
  if (status.state === 'starting')
    return <StateMark condition="starting">{t(texts.startingSearch)}</StateMark>;
  // Installing runs without being awaited; what is shown next follows from the host's status.
  return (
    status.isOffered && (
      <Button
        size="xs"
        leftSection={<Download size={14} aria-hidden />}
        onClick={() => void engine.install()}
      >
        {t(texts.fetchSearch)}
      </Button>
    )
  );
}

/**
 * A picture that links to the web page it was found on. Renders nothing when it can't be loaded. Its addresses come from the web, so
 * none may lead to a device on board: requesting it could switch something.
 */
function WebPicture({ image: { title, img_src, thumbnail_src, source_url } }: { image: WebImage }) {
  // Set by the image's error event. The whole link then goes, not just the picture in it.
  const [isMissing, setMissing] = useState(false);
  // Prefers the thumbnail and falls back to the full picture when the thumbnail's address is empty
  // or not public. The link below chooses in the same way between the page and the picture; if
  // neither qualifies, it has no address and leads nowhere.
  const source = [thumbnail_src, img_src].find(isPublicAddress);
  if (isMissing || !source) return null;
  return (
    <a href={[source_url, img_src].find(isPublicAddress)} target="_blank" rel="noreferrer" title={title}>
      <img
        src={source}
        alt={title}
        loading="lazy"
        referrerPolicy="no-referrer"
        onError={() => setMissing(true)}
      />
    </a>
  );
}
