import { create } from 'zustand';
import { type LlmChatRequest, writeText } from './languageModel';

interface AiText {
  text: string;
  /** "stopped" by the sailor, who keeps what was written. */
  phase: 'writing' | 'done' | 'failed' | 'stopped';
}

/** What the language model has written since the window opened, by the name of what it explains. */
export const useAiTexts = create<Record<string, AiText>>()(() => ({}));

const runs = new Map<string, AbortController>();

/** A model on the sailor's own computer writes one text at a time. */
let last: Promise<unknown> = Promise.resolve();

/** Lets the model explain something, after what it was asked before. `onWritten` gets the whole text. */
export function writeAiText(id: string, request: LlmChatRequest, onWritten?: (text: string) => void) {
  stopAiTexts(id);
  const run = new AbortController();
  runs.set(id, run);
  const tell = (text: string, phase: AiText['phase']) => {
    if (!run.signal.aborted) useAiTexts.setState({ [id]: { text, phase } });
  };
  tell('', 'writing');
  last = last.then(async () => {
    if (run.signal.aborted) return;
    let text = '';
    const isDone = await writeText({ ...request, signal: run.signal }, (grown) => {
      text = grown;
      tell(grown, 'writing');
    }).catch(() => false);
    if (run.signal.aborted) return;
    runs.delete(id);
    tell(text, isDone ? 'done' : 'failed');
    if (isDone) onWritten?.(text);
  });
}

/** Ends what is being written under names that begin so; it is forgotten. */
export function stopAiTexts(start: string) {
  for (const [id, run] of runs) {
    if (!id.startsWith(start)) continue;
    run.abort();
    runs.delete(id);
    const { [id]: _, ...others } = useAiTexts.getState();
    useAiTexts.setState(others, true);
  }
}

/** Ends a text that the sailor doesn't want to wait for. What was written of it stays. */
export function stopWriting(id: string) {
  const { text = '' } = useAiTexts.getState()[id] ?? {};
  stopAiTexts(id);
  if (text) useAiTexts.setState({ [id]: { text, phase: 'stopped' } });
}
