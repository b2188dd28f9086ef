import { create } from 'zustand';
import type { TextPassage } from '../../../common/searchPassages';
import { errorMessage } from '../i18n/textError';
import type { Message } from '../i18n/texts';

/** A passage of text, as from the manual, that a reply can cite. */
export interface FoundPassage extends TextPassage {
  /** Identifies the source, for the feature that can open it: "country:greece". */
  opens?: string;
}

export interface ChatMessage {
  /** "u-1766582400000" for a question, "a-1766582400000" for its reply. */
  id: string;
  role: 'user' | 'assistant';
  content: string;
  /** The passages that a reply cites as [1], [2]. */
  found?: readonly FoundPassage[];
  /** How much of the prompt a slow model has processed before its first word, 0 to 1. */
  readShare?: number | undefined;
  /** Absent once the reply is complete. */
  state?: 'answering' | 'stopped' | 'failed';
  /** Why the language model failed, if it gave a reason. */
  reason?: Message;
}

export interface Question {
  text: string;
  /** The chat history, which ends with the question. Earlier questions without a reply are left out. */
  messages: { role: 'user' | 'assistant'; content: string }[];
  /** All earlier questions, including those without a reply. */
  askedBefore: readonly string[];
  signal: AbortSignal;
  /** Shows the passages for the reply, before its first word. */
  showFound(found: readonly FoundPassage[]): void;
  /** Shows how much of the prompt a slow model has processed, 0 to 1. */
  showRead(share: number): void;
}

/** Streams the reply's text. An error that it throws is shown as a failure of the language model. */
export type ReplyStream = (question: Question) => AsyncIterable<string>;

export interface ConversationStore {
  /** The oldest first. */
  messages: readonly ChatMessage[];
  /** The text in the input field. */
  draft: string;
  /** Ignored while a reply streams. */
  ask(text: string): Promise<void>;
  stop(): void;
  clear(): void;
}

export const isAnswering = ({ messages }: Pick<ConversationStore, 'messages'>) =>
  messages.at(-1)?.state === 'answering';

function historyOf(messages: readonly ChatMessage[]): Question['messages'] {
  return messages.flatMap(({ role, content }, i) => {
    const reply = role === 'user' ? messages[i + 1]?.content : content;
    return reply ? [{ role, content }] : [];
  });
}

/** A time for the ids of a question and its reply. Unique, also for two questions within a millisecond. */
function uniqueTime(messages: readonly ChatMessage[]): number {
  let time = Date.now();
  while (messages.some(({ id }) => id === `a-${time}`)) time++;
  return time;
}

/** Throttles redraws of a growing reply: for each word of a fast model they would block the window. */
const REDRAW_MS = 100;

/** Creates the store of a conversation with the language model. A reply continues while the view is closed. */
export function createConversation(streamReply: ReplyStream) {
  let run = new AbortController();
  return create<ConversationStore>()((set, get) => {
    const changeReply = (id: string, change: Partial<ChatMessage>) =>
      set(({ messages }) => ({
        messages: messages.map((message) => (message.id === id ? { ...message, ...change } : message)),
      }));
    return {
      messages: [],
      draft: '',
      async ask(typedText) {
        const text = typedText.trim();
        const before = get().messages;
        if (!text || isAnswering(get())) return;
        run = new AbortController();
        const { signal } = run;
        const time = uniqueTime(before);
        const id = `a-${time}`;
        const question: ChatMessage = { id: `u-${time}`, role: 'user', content: text };
        set({
          draft: '',
          messages: [...before, question, { id, role: 'assistant', content: '', state: 'answering' }],
        });
        const change = (changed: Partial<ChatMessage>) => signal.aborted || changeReply(id, changed);
        let content = '';
        let redraw: ReturnType<typeof setTimeout> | undefined;
        try {
          const messages = [...historyOf(before), { role: 'user' as const, content: text }];
          for await (const piece of streamReply({
            text,
            messages,
            askedBefore: before.flatMap(({ role, content }) => (role === 'user' ? [content] : [])),
            signal,
            showFound: (found) => change({ found }),
            showRead: (readShare) => change({ readShare }),
          })) {
            if (signal.aborted) return; // also ends the generator, so that it runs no further step
            content += piece;
            redraw ??= setTimeout(() => {
              redraw = undefined;
              change({ content });
            }, REDRAW_MS);
          }
          change({ content, state: content ? undefined : 'failed' });
        } catch (error) {
          // `fetch` throws a TypeError when the server can't be reached. Its message is of no use to the user.
          const reason = error instanceof TypeError ? undefined : errorMessage(error);
          change({ content, state: 'failed', reason });
        } finally {
          clearTimeout(redraw);
        }
      },
      stop() {
        run.abort();
        const last = get().messages.at(-1);
        if (last?.state === 'answering') changeReply(last.id, { state: 'stopped' });
      },
      clear() {
        run.abort();
        set({ messages: [], draft: '' });
      },
    };
  });
}

export type UseConversation = ReturnType<typeof createConversation>;
