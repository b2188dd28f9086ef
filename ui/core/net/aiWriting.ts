import { create } from 'zustand';
import { type LlmChatRequest, streamUntilSilent, writeText } from './languageModel';
import { acquireModel } from './modelTurns';

interface AiText {
  text: string;
  /** "stopped" by the sailor, who keeps what was written. */
  phase: 'writing' | 'done' | 'failed' | 'stopped';
}

/** What the language model has written since the window opened, by the name of what it explains. */
export const useAiTexts = create<Record<string, AiText>>()(() => ({}));

const runs = new Map<string, AbortController>();

interface Writing {
  /** Gets the whole text. */
  onWritten?: ((text: string) => void) | undefined;
  /** Begun by the program itself: what the sailor asks meanwhile comes first, and this begins anew after it. */
  isAutomatic?: boolean;
}

/** Lets the model explain something, after what it was asked before. */
export function writeAiText(id: string, request: LlmChatRequest, { onWritten, isAutomatic }: Writing = {}) {
  stopAiTexts(id);
  const run = new AbortController();
  runs.set(id, run);
  const tell = (text: string, phase: AiText['phase']) => {
    if (!run.signal.aborted) useAiTexts.setState({ [id]: { text, phase } });
  };
  const write = async (): Promise<void> => {
    tell('', 'writing');
    const round = new AbortController();
    const makeWay = isAutomatic ? () => round.abort() : undefined;
    const release = await acquireModel(run.signal, { isAsked: !isAutomatic, makeWay });
    const signal = AbortSignal.any([run.signal, round.signal]);
    let text = '';
    const isDone = await writeText({ ...request, signal }, (grown) => {
      text = grown;
      tell(grown, 'writing');
    }).catch(() => false);
    release();
    if (run.signal.aborted) return;
    if (round.signal.aborted) return write();
    runs.delete(id);
    tell(text, isDone ? 'done' : 'failed');
    if (isDone) onWritten?.(text);
  };
  write().catch(() => {}); // ended before its turn
}

/** Streams the answer to a question of the sailor's, which comes before what the program asks by itself. */
export async function* streamAnswer(request: LlmChatRequest): AsyncGenerator<string> {
  const release = await acquireModel(request.signal);
  try {
    yield* streamUntilSilent(request);
  } finally {
    release();
  }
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
