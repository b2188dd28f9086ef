import { Button } from '@mantine/core';
import { Sparkles } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Failed, Waiting } from '../../core/kit/phases';
import { isLlmReachable } from '../../core/net/languageModel';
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

type Guide = { phase: 'hidden' | 'writing' | 'written' | 'failed'; text: string };

/** What a language model has to say of a harbour. Absent where no model answers and nothing was written before. */
export function PortGuide({ harbour }: { harbour: OsmHarbour }) {
  const t = useText();
  const language = useContentLanguage();
  const [canWrite, setCanWrite] = useState(false);
  const [guide, setGuide] = useState<Guide>({ phase: 'hidden', text: '' });
  const writing = useRef<AbortController>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the record may come anew; the harbour is the same
  useEffect(() => {
    let isGone = false;
    setGuide({ phase: 'hidden', text: '' });
    getHarbourLlmText(harbour, language).then(
      (text) => !isGone && text && setGuide({ phase: 'written', text }),
    );
    isLlmReachable().then((answers) => !isGone && setCanWrite(answers));
    return () => {
      isGone = true;
      writing.current?.abort();
    };
  }, [harbour.id, language]);

  const write = async () => {
    const ended = new AbortController();
    writing.current = ended;
    let text = '';
    setGuide({ phase: 'writing', text });
    try {
      for await (const piece of streamHarbourGuide(harbour, language, ended.signal)) {
        if (ended.signal.aborted) return;
        text += piece;
        setGuide({ phase: 'writing', text });
      }
      if (text.trim()) void setHarbourLlmText(harbour, language, text);
      setGuide({ phase: 'written', text });
    } catch {
      if (!ended.signal.aborted) setGuide({ phase: 'failed', text });
    }
  };
  const press = () => {
    writing.current?.abort();
    if (guide.phase !== 'hidden')
      setGuide({ phase: 'hidden', text: guide.phase === 'written' ? guide.text : '' });
    else if (guide.text) setGuide({ phase: 'written', text: guide.text });
    else void write();
  };

  const { phase, text } = guide;
  const end = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each piece makes it longer
  useEffect(() => {
    if (phase === 'writing') followWriting(end.current);
  }, [phase, text]);
  if (!canWrite && !text && phase === 'hidden') return null;
  return (
    <>
      <Button
        leftSection={<Sparkles size={16} aria-hidden />}
        aria-expanded={phase !== 'hidden'}
        onClick={press}
      >
        {t(phase === 'hidden' ? texts.more : texts.hide)}
      </Button>
      {phase === 'writing' && !text && <Waiting>{t(texts.waiting)}</Waiting>}
      {phase !== 'hidden' && text && (
        <div className={styles.notes}>
          <AiMarkdownText text={text} />
          <div className={styles.soft}>{t(texts.byModel)}</div>
        </div>
      )}
      {phase === 'written' && !text.trim() && <div className={styles.soft}>{t(texts.nothing)}</div>}
      {phase === 'failed' && <Failed title={t(texts.failed)} onRetry={write} />}
      <div ref={end} />
    </>
  );
}
