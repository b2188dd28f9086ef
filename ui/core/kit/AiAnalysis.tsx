import { Button } from '@mantine/core';
import { Brain, Square } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useText } from '../i18n/texts';
import { type LlmChatRequest, writeText } from '../net/languageModel';
import { AiMarkdownText } from './AiMarkdownText';
import { Section } from './Panel';
import { Waiting } from './phases';
import { aiAnalysis as texts } from './texts';

interface AiAnalysisProps {
  title?: string;
  /** What the model is asked; built when it is. */
  request(): LlmChatRequest;
  /** Written before. */
  known?: string;
  onWritten?(text: string): void;
}

/**
 * Lets the language model explain in words what a panel shows in figures. It belongs to what it explains: with other
 * figures it gets another `key`, and what is being written then ends.
 */
export function AiAnalysis({ title, request, known = '', onWritten }: AiAnalysisProps) {
  const t = useText();
  const [text, setText] = useState(known);
  const [phase, setPhase] = useState<'idle' | 'writing' | 'failed'>('idle');
  const running = useRef<AbortController>(null);
  useEffect(() => () => running.current?.abort(), []);

  const start = async () => {
    const run = new AbortController();
    running.current = run;
    setText('');
    setPhase('writing');
    let written = '';
    const isDone = await writeText({ ...request(), signal: run.signal }, (grown) => {
      written = grown;
      if (!run.signal.aborted) setText(grown);
    });
    if (run.signal.aborted) return;
    setPhase(isDone ? 'idle' : 'failed');
    if (isDone) onWritten?.(written);
  };
  const stop = () => {
    running.current?.abort();
    setPhase('idle');
  };
  const isWriting = phase === 'writing';
  return (
    <Section
      title={title ?? t(texts.title)}
      note={
        <Button
          size="xs"
          leftSection={isWriting ? <Square size={12} aria-hidden /> : <Brain size={14} aria-hidden />}
          onClick={isWriting ? stop : () => void start().catch(() => {})}
        >
          {t(isWriting ? texts.stop : text ? texts.again : texts.explain)}
        </Button>
      }
    >
      {isWriting && !text && <Waiting lines={2}>{t(texts.thinking)}</Waiting>}
      {text && <AiMarkdownText text={text} />}
      {phase === 'failed' && <p role="status">{t(texts.failed)}</p>}
    </Section>
  );
}
