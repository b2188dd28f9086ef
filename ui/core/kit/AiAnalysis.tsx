import { Button } from '@mantine/core';
import { Brain, Square } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { asyncEffect } from '../asyncEffect';
import { useText } from '../i18n/texts';
import { stopAiTexts, stopWriting, useAiTexts, writeAiText } from '../net/aiWriting';
import { isLlmReachable, type LlmChatRequest } from '../net/languageModel';
import { AiMarkdownText } from './AiMarkdownText';
import kit from './kit.module.css';
import { aiAnalysis as texts } from './kitTexts';
import { Section } from './Panel';
import { Waiting } from './phases';

interface AiAnalysisProps {
  /** Identifies the text. It changes with the figures that are explained. */
  id: string;
  title?: string;
  /** Builds the request to the model; null if there is nothing to ask. */
  request(): LlmChatRequest | null | Promise<LlmChatRequest>;
  /** The text of an earlier session, shown until there is a new one. */
  savedText?: string;
  onWritten?(text: string): void;
  /** Starts automatically if a language model is reachable, and continues while the panel is closed. */
  isAutomatic?: boolean;
  /** Called before an automatic start, which it can prevent. */
  mayBegin?(): boolean;
  /** Returns the part of the text that is shown: for texts that also contain data for the program. */
  textOf?(text: string): string;
  /** Shown above the text. */
  warning?: string;
  /** With `isAutomatic`: shown when no language model is reachable. */
  withoutModel?: ReactNode;
  /** The same facts in sentences that the program builds itself. Shown if the model has no text, or one that broke off or is refused. */
  plain?: ReactNode;
  /** Whether a text may be shown. A text that is refused is replaced by `plain`. */
  accepts?(text: string, isWhole: boolean): boolean;
  /**
   * Colours a bold GO, CAUTION or WAIT; true by default. Set it to false beside figures that the colour could contradict: "don't
   * **GO**" would be green.
   */
  highlightsVerdicts?: boolean;
}

/** A section in which the language model explains the figures of a panel. */
export function AiAnalysis(props: AiAnalysisProps) {
  const { id, title, request, savedText, onWritten, isAutomatic = false, withoutModel = null } = props;
  const {
    plain,
    accepts = () => true,
    mayBegin = () => true,
    textOf = (text) => text,
    highlightsVerdicts,
    warning,
  } = props;
  const t = useText();
  const written = useAiTexts((s) => s[id]);
  const [isReachable, setReachable] = useState<boolean | null>(null);
  const start = async (isAutomatic = false) => {
    const llmRequest = await request();
    if (llmRequest) writeAiText(id, llmRequest, { onWritten, isAutomatic });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the id stands for the request
  useEffect(() => {
    if (!isAutomatic) return () => stopAiTexts(id);
    return asyncEffect(async (signal) => {
      const isLlmThere = await isLlmReachable();
      if (signal.aborted) return;
      setReachable(isLlmThere);
      if (isLlmThere && !savedText && !useAiTexts.getState()[id] && mayBegin()) await start(true);
    });
  }, [id, isAutomatic]);

  const isWriting = written?.phase === 'writing';
  const hasFailed = written?.phase === 'failed';
  // Shows the new text, else the saved one, else `plain`. A new text that broke off is skipped if there is a better one
  // (`isReplaced`). `plain` also replaces a text that `accepts` refuses (`isRefused`).
  const isReplaced = hasFailed ? savedText || plain : written?.phase === 'stopped' && savedText;
  const latestText = (!isReplaced && written?.text) || savedText || '';
  const isWhole = latestText === savedText || written?.phase === 'done';
  const isRefused = latestText !== '' && !accepts(latestText, isWhole);
  const text = isRefused ? '' : latestText;
  if (isAutomatic && !text && !isReachable) return plain ?? (isReachable === false && withoutModel);
  return (
    <Section
      title={title ?? t(texts.title)}
      note={
        <Button
          size="xs"
          leftSection={isWriting ? <Square size={12} aria-hidden /> : <Brain size={14} aria-hidden />}
          onClick={() => (isWriting ? stopWriting(id) : void start())}
        >
          {t(isWriting ? texts.stop : latestText ? texts.again : texts.explain)}
        </Button>
      }
    >
      {isWriting && !latestText && <Waiting lines={2}>{t(texts.thinking)}</Waiting>}
      {text && warning && <p className={kit.note}>{warning}</p>}
      {text && <AiMarkdownText text={textOf(text)} highlightsVerdicts={highlightsVerdicts} />}
      {hasFailed && <p role="status">{t(texts.failed)}</p>}
      {isRefused && <p role="status">{t(texts.refused)}</p>}
      {!text && plain}
    </Section>
  );
}
