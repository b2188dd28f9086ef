import { useEffect, useRef, useState } from 'react';
import { asyncEffect } from '../asyncEffect';
import { isLlmReachable } from './languageModel';

/** How a text is written and stored. */
export interface ModelSource {
  /** The stored text; null without one. */
  read(): Promise<string | null> | string | null;
  /** Streams a new text from the model. */
  write(signal: AbortSignal): AsyncIterable<string>;
  /** Stores a complete text. */
  keep(text: string): unknown;
}

export interface ModelText {
  /** Whether a language model can be reached. */
  canWrite: boolean;
  phase: 'idle' | 'writing' | 'written' | 'failed';
  /** The text being written, else the last complete one. */
  text: string;
  write(): Promise<void>;
  stop(): void;
}

type Written = Pick<ModelText, 'phase' | 'text'>;
const NOTHING: Written = { phase: 'idle', text: '' };

/** A text that the language model writes at the sailor's request, and that is stored. A new `id` selects another text. */
export function useModelText(id: string, source: ModelSource): ModelText {
  const [canWrite, setCanWrite] = useState(false);
  const [written, setWritten] = useState(NOTHING);
  const run = useRef<AbortController>(null);
  const lastComplete = useRef('');

  // biome-ignore lint/correctness/useExhaustiveDependencies: the source belongs to the id
  useEffect(() => {
    lastComplete.current = '';
    setWritten(NOTHING);
    const stopReading = asyncEffect(async (signal) => {
      const text = await source.read();
      if (signal.aborted || !text) return;
      lastComplete.current = text;
      setWritten({ phase: 'written', text });
    });
    return () => {
      stopReading();
      run.current?.abort();
    };
  }, [id]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: checked again for each text
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const isReachable = await isLlmReachable();
        if (!signal.aborted) setCanWrite(isReachable);
      }),
    [id],
  );

  const write = async () => {
    run.current?.abort();
    run.current = new AbortController();
    const { signal } = run.current;
    let text = '';
    setWritten({ phase: 'writing', text });
    try {
      for await (const piece of source.write(signal)) {
        if (signal.aborted) return;
        text += piece;
        setWritten({ phase: 'writing', text });
      }
      if (signal.aborted) return;
      if (text.trim()) {
        source.keep(text);
        lastComplete.current = text;
      }
      setWritten({ phase: 'written', text: lastComplete.current });
    } catch {
      if (!signal.aborted) setWritten({ phase: 'failed', text: lastComplete.current });
    }
  };
  const stop = () => {
    run.current?.abort();
    const text = lastComplete.current;
    setWritten(text ? { phase: 'written', text } : NOTHING);
  };
  return { canWrite, ...written, write, stop };
}
