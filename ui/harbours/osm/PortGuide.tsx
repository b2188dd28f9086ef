import { Button } from '@mantine/core';
import { Sparkles } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import kit from '../../core/kit/kit.module.css';
import { Failed, Waiting } from '../../core/kit/phases';
import { useModelText } from '../../core/net/useModelText';
import styles from '../card/card.module.css';
import { portGuide as texts } from '../harbourTexts';
import { getHarbourLlmText, setHarbourLlmText, streamHarbourGuide } from './harbourGuide';
import type { OsmHarbour } from './osmHarbour';

/** Height of the popup's main button, which covers the lower end of its text. */
const BUTTON_PX = 48;

/** Scrolls the popup to the end of the text that is being written. `scrollIntoView` would also move the chart's layers. */
function scrollToEnd(end: HTMLElement | null) {
  const popup = end?.closest('[role=dialog]');
  if (!end || !popup) return;
  const hiddenPx = end.getBoundingClientRect().bottom - (popup.getBoundingClientRect().bottom - BUTTON_PX);
  if (hiddenPx > 0) popup.scrollTop += hiddenPx;
}

/** A language model's guide to a harbour. Renders nothing if no model is available and no text was saved before. */
export function PortGuide({ harbour }: { harbour: OsmHarbour }) {
  const t = useText();
  const language = useContentLanguage();
  const [isHidden, setHidden] = useState(false);
  const { canWrite, phase, text, write, stop } = useModelText(`${harbour.id} ${language}`, {
    read: () => getHarbourLlmText(harbour, language),
    write: (signal) => streamHarbourGuide(harbour, language, signal),
    keep: (written) => setHarbourLlmText(harbour, language, written),
  });
  const isShown = phase !== 'idle' && !isHidden;
  const press = () => {
    if (phase === 'writing') stop();
    else if (phase === 'idle') void write();
    else setHidden(!isHidden);
  };

  const end = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls each time the text has grown
  useEffect(() => {
    if (phase === 'writing') scrollToEnd(end.current);
  }, [phase, text]);
  if (!canWrite && phase === 'idle') return null;
  return (
    <>
      <Button leftSection={<Sparkles size={16} aria-hidden />} aria-expanded={isShown} onClick={press}>
        {t(isShown ? texts.hide : texts.more)}
      </Button>
      {isShown && phase === 'writing' && !text && <Waiting>{t(texts.waiting)}</Waiting>}
      {isShown && text && (
        <div className={styles.notes}>
          <AiMarkdownText text={text} />
          <div className={kit.note}>{t(texts.byModel)}</div>
        </div>
      )}
      {isShown && phase === 'written' && !text && <div className={kit.note}>{t(texts.nothing)}</div>}
      {isShown && phase === 'failed' && <Failed title={t(texts.failed)} onRetry={write} />}
      <div ref={end} />
    </>
  );
}
