import { Button } from '@mantine/core';
import { Brain, Square } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { useText } from '../i18n/texts';
import { stopAiTexts, stopWriting, useAiTexts, writeAiText } from '../net/aiWriting';
import { isLlmReachable, type LlmChatRequest } from '../net/languageModel';
import { AiMarkdownText } from './AiMarkdownText';
import kit from './kit.module.css';
import { aiAnalysis as texts } from './kitTexts';
import { Section } from './Panel';
import { Waiting } from './phases';

interface AiAnalysisProps {
  /** Names what is explained: for other figures there is another text. */
  id: string;
  title?: string;
  /** What the model is asked; built when it is. */
  request(): LlmChatRequest | null | Promise<LlmChatRequest>;
  /** Written in an earlier session. */
  known?: string;
  onWritten?(text: string): void;
  /** Where a model answers, it begins by itself, and goes on while the panel is away. Where none does, nothing is shown. */
  isAutomatic?: boolean;
  /** Asked before it begins by itself. */
  mayBegin?(): boolean;
  /** What is shown of the text, where it also holds what isn't meant for the sailor. */
  textOf?(text: string): string;
  /** Stands above the text. */
  warning?: string;
  /** In place of that nothing. */
  without?: ReactNode;
  /** The same facts in plain sentences: they stand wherever the model has written nothing, or broke off. */
  plain?: ReactNode;
  /** Whether a text may be shown. One that may not gives way to the plain sentences. */
  accepts?(text: string, isWhole: boolean): boolean;
  /** A bold GO has its colour. Not below figures that say otherwise: "don't **GO**" is no GO. */
  hasVerdicts?: boolean;
}

/** The language model explains in words what a panel shows in figures. */
export function AiAnalysis(props: AiAnalysisProps) {
  const { id, title, request, known, onWritten, isAutomatic = false, without = null } = props;
  const {
    plain,
    accepts = () => true,
    mayBegin = () => true,
    textOf = (text) => text,
    hasVerdicts,
    warning,
  } = props;
  const t = useText();
  const written = useAiTexts((s) => s[id]);
  const [isReachable, setReachable] = useState<boolean | null>(null);
  const start = async (isAutomatic = false) => {
    const asked = await request();
    if (asked) writeAiText(id, asked, { onWritten, isAutomatic });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is asked belongs to the name
  useEffect(() => {
    if (!isAutomatic) return () => stopAiTexts(id);
    let isShown = true;
    void isLlmReachable().then((answers) => {
      if (!isShown) return;
      setReachable(answers);
      if (answers && !known && !useAiTexts.getState()[id] && mayBegin()) void start(true);
    });
    return () => {
      isShown = false;
    };
  }, [id, isAutomatic]);

  const isWriting = written?.phase === 'writing';
  const hasFailed = written?.phase === 'failed';
  const isDropped = (hasFailed && plain) || (written?.phase === 'stopped' && known);
  const found = (!isDropped && written?.text) || known || '';
  const isRefused = found !== '' && !accepts(found, found === known || written?.phase === 'done');
  const text = isRefused ? '' : found;
  if (isAutomatic && !text && !isReachable) return plain ?? (isReachable === false && without);
  return (
    <Section
      title={title ?? t(texts.title)}
      note={
        <Button
          size="xs"
          leftSection={isWriting ? <Square size={12} aria-hidden /> : <Brain size={14} aria-hidden />}
          onClick={() => (isWriting ? stopWriting(id) : void start())}
        >
          {t(isWriting ? texts.stop : found ? texts.again : texts.explain)}
        </Button>
      }
    >
      {isWriting && !found && <Waiting lines={2}>{t(texts.thinking)}</Waiting>}
      {text && warning && <p className={kit.note}>{warning}</p>}
      {text && <AiMarkdownText text={textOf(text)} hasVerdicts={hasVerdicts} />}
      {hasFailed && <p role="status">{t(texts.failed)}</p>}
      {isRefused && <p role="status">{t(texts.refused)}</p>}
      {!text && plain}
    </Section>
  );
}
