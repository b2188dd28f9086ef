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
import type { OsmHarbour } from './osmHarbour';
import { getHarbourLlmText, setHarbourLlmText, streamHarbourGuide } from './portGuide';

/** The popup's main button stands over its lower edge. */
const BUTTON_PX = 48;

/** The popup scrolls to what is written. `scrollIntoView` would move the chart's own layers, too. */
function followWriting(end: HTMLElement | null) {
  const popup = end?.closest('[role=dialog]');
  if (!end || !popup) return;
  const hidden = end.getBoundingClientRect().bottom - (popup.getBoundingClientRect().bottom - BUTTON_PX);
  if (hidden > 0) popup.scrollTop += hidden;
}

/** What a language model has to say of a harbour. Absent where no model answers and nothing was written before. */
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: each piece makes it longer
  useEffect(() => {
    if (phase === 'writing') followWriting(end.current);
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
