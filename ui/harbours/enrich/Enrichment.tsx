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
import { useHostStatus } from '../../core/net/useHostStatus';
import { useModelText } from '../../core/net/useModelText';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../../core/settings/settings';
import styles from '../card/card.module.css';
import { enrichment as texts } from '../harbourTexts';
import { type Enriched, streamPOIAugmentation } from './augmentation';
import { setAugmentation, setPoiWebImages, useEnrichments } from './useEnrichments';
import type { WebImage } from './webSearch';

const NO_IMAGES: readonly WebImage[] = [];

/** What a language model gathers about a place, from what is on board and on the web. */
export function Enrichment({ place }: { place: Enriched }) {
  const t = useText();
  const language = useContentLanguage();
  const { id } = place;
  const kept = useEnrichments((s) => s.augmentations[id]) ?? '';
  const images = useEnrichments((s) => s.webImages[id]) ?? NO_IMAGES;
  const { canWrite, phase, text, write } = useModelText(id, {
    read: () => kept,
    write: (signal) => streamPOIAugmentation(place, language, signal),
    keep: (written) => setAugmentation(id, written),
  });
  const isWriting = phase === 'writing';
  const shown = isWriting ? text : kept;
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
      {phase === 'written' && !kept && <div className={kit.note}>{t(texts.noSource)}</div>}
      {(shown || images.length > 0) && (
        <Section
          title={t(texts.title)}
          note={!isWriting && <IconButton icon={X} label={t(texts.clear)} onClick={clear} />}
        >
          <AiMarkdownText text={shown} />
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

/** The desktop program can have a search engine of the sailor's own, which is fetched only when he wants it. */
function SearchEngineOffer() {
  const t = useText();
  const engine = desktopBridge()?.searxng;
  const status = useHostStatus(engine);
  const own = useSetting(SETTINGS_STORAGE_KEYS.searxngEndpoint);
  if (own || !engine || !status) return null;
  if (status.state === 'starting')
    return <StateMark condition="starting">{t(texts.startingSearch)}</StateMark>;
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

/** Leads to the page that it was found on. */
function WebPicture({ image: { title, img_src, thumbnail_src, source_url } }: { image: WebImage }) {
  const [isMissing, setMissing] = useState(false);
  if (isMissing) return null;
  const isPage = /^https?:/i.test(source_url);
  return (
    <a href={isPage ? source_url : img_src} target="_blank" rel="noreferrer" title={title}>
      <img
        src={thumbnail_src || img_src}
        alt={title}
        loading="lazy"
        referrerPolicy="no-referrer"
        onError={() => setMissing(true)}
      />
    </a>
  );
}
