import { useEffect, useRef, useState } from 'react';
import { isLlmReachable } from './languageModel';

export interface ModelSource {
  /** What was written before; null without it. */
  read(): Promise<string | null> | string | null;
  /** The new text, piece by piece. */
  write(signal: AbortSignal): AsyncIterable<string>;
  keep(text: string): unknown;
}

export interface ModelText {
  /** A model answers. */
  canWrite: boolean;
  phase: 'idle' | 'writing' | 'written' | 'failed';
  /** While a new one is written, that one; the old one comes back when it fails or is stopped. */
  text: string;
  write(): Promise<void>;
  stop(): void;
}

type Written = Pick<ModelText, 'phase' | 'text'>;
const NOTHING: Written = { phase: 'idle', text: '' };

/** A text that the language model writes when it is asked to, and that is kept. `id` names it. */
export function useModelText(id: string, source: ModelSource): ModelText {
  const [canWrite, setCanWrite] = useState(false);
  const [written, setWritten] = useState(NOTHING);
  const run = useRef<AbortController>(null);
  /** The last whole text. */
  const whole = useRef('');

  // biome-ignore lint/correctness/useExhaustiveDependencies: what is asked belongs to the name
  useEffect(() => {
    let isGone = false;
    whole.current = '';
    setWritten(NOTHING);
    void Promise.resolve(source.read()).then((text) => {
      if (isGone || !text) return;
      whole.current = text;
      setWritten({ phase: 'written', text });
    });
    void isLlmReachable().then((answers) => !isGone && setCanWrite(answers));
    return () => {
      isGone = true;
      run.current?.abort();
    };
  }, [id]);

  const write = async () => {
    run.current?.abort();
    const ended = new AbortController();
    run.current = ended;
    let text = '';
    setWritten({ phase: 'writing', text });
    try {
      for await (const piece of source.write(ended.signal)) {
        if (ended.signal.aborted) return;
        text += piece;
        setWritten({ phase: 'writing', text });
      }
      if (ended.signal.aborted) return;
      if (text.trim()) {
        source.keep(text);
        whole.current = text;
      }
      setWritten({ phase: 'written', text: whole.current });
    } catch {
      if (!ended.signal.aborted) setWritten({ phase: 'failed', text: whole.current });
    }
  };
  const stop = () => {
    run.current?.abort();
    setWritten(whole.current ? { phase: 'written', text: whole.current } : NOTHING);
  };
  return { canWrite, ...written, write, stop };
}
