import { create } from 'zustand';
import { type LlmChatRequest, streamChatCompletion, writeText } from './languageModel';
import { acquireModel } from './modelQueue';

interface AiText {
  text: string;
  /** "stopped": by the sailor; `text` is what was written until then. */
  phase: 'writing' | 'done' | 'failed' | 'stopped';
}

/** The texts that the language model has written since the window opened, by id. */
export const useAiTexts = create<Record<string, AiText>>()(() => ({}));

/** The texts being written or waiting for the model, by id. */
const runs = new Map<string, AbortController>();

interface Writing {
  /** Called with the whole text once it is complete. */
  onWritten?: ((text: string) => void) | undefined;
  /** Started by the program itself: a question of the sailor interrupts it, and it starts again afterwards. */
  isAutomatic?: boolean;
}

/** Queues a text for the language model and streams it into `useAiTexts`. Replaces the text that has this id. */
export function writeAiText(id: string, request: LlmChatRequest, { onWritten, isAutomatic }: Writing = {}) {
  stopAiTexts(id);
  const run = new AbortController();
  runs.set(id, run);
  const show = (text: string, phase: AiText['phase']) => {
    if (!run.signal.aborted) useAiTexts.setState({ [id]: { text, phase } });
  };
  const write = async (): Promise<void> => {
    show('', 'writing');
    const attempt = new AbortController();
    const interrupt = isAutomatic ? () => attempt.abort() : undefined;
    const release = await acquireModel(run.signal, { isFromSailor: !isAutomatic, interrupt });
    const signal = AbortSignal.any([run.signal, attempt.signal]);
    let text = '';
    const isDone = await writeText({ ...request, signal }, (textSoFar) => {
      text = textSoFar;
      show(text, 'writing');
    }).catch(() => false);
    release();
    if (run.signal.aborted) return;
    if (attempt.signal.aborted) return write();
    runs.delete(id);
    show(text, isDone ? 'done' : 'failed');
    if (isDone) onWritten?.(text);
  };
  write().catch(() => {}); // cancelled while waiting for the model
}

/** Streams the reply to a question of the sailor, ahead of any automatic texts. */
export async function* streamReply(request: LlmChatRequest): AsyncGenerator<string> {
  const release = await acquireModel(request.signal);
  try {
    yield* streamChatCompletion(request);
  } finally {
    release();
  }
}

/** Cancels and removes all unfinished texts whose id starts with a prefix. */
export function stopAiTexts(idPrefix: string) {
  for (const [id, run] of runs) {
    if (!id.startsWith(idPrefix)) continue;
    run.abort();
    runs.delete(id);
    const { [id]: _, ...others } = useAiTexts.getState();
    useAiTexts.setState(others, true);
  }
}

/** Stops a text at the sailor's request. The part that was already written stays. */
export function stopWriting(id: string) {
  const { text = '' } = useAiTexts.getState()[id] ?? {};
  stopAiTexts(id);
  if (text) useAiTexts.setState({ [id]: { text, phase: 'stopped' } });
}
