import { Button, Textarea } from '@mantine/core';
import { Eraser, MessageSquarePlus, SendHorizontal, Sparkles, Square } from 'lucide-react';
import { type ComponentType, Fragment, memo, useEffect, useRef } from 'react';
import { useText } from '../i18n/texts';
import { AiMarkdownText } from './AiMarkdownText';
import styles from './conversation.module.css';
import { type ChatMessage, type FoundPassage, isAnswering, type UseConversation } from './createConversation';
import { IconButton } from './IconButton';
import { conversation as texts } from './kitTexts';
import { Waiting } from './phases';
import { Notice } from './signals';

export interface Starters {
  title?: string;
  questions: readonly string[];
}

interface ConversationProps {
  /** Made with `createConversation`. */
  of: UseConversation;
  placeholder: string;
  /** Questions to begin with. */
  starters: readonly Starters[];
  /** Shows what a found passage was taken from; gets its `opens`. */
  onOpen?: (opens: string) => void;
  /** What is shown of an answer, where it also holds what isn't meant for the sailor. */
  textOf?: (content: string) => string;
  /** Draws a found passage in its own way, and without the number by which an answer would cite it. */
  passage?: ComponentType<{ passage: FoundPassage }>;
  /** Begins anew where the conversation is kept. Without it the conversation is cleared. */
  startNew?: { label: string; start: () => void };
  /** Stands below each answer that has ended. */
  below?: ComponentType<{ answer: string; isWhole: boolean }>;
}

/** Questions to the language model, its answers, and the passages that these stand on. */
export function Conversation(props: ConversationProps) {
  const { of: useConversation, placeholder, starters, startNew, onOpen, textOf, passage, below } = props;
  const t = useText();
  const { messages, draft, ask, stop, clear } = useConversation();
  const isBusy = isAnswering({ messages });
  const list = useRef<HTMLDivElement>(null);
  const { found, content } = messages.at(-1) ?? {};
  // Below a short answer there is no room yet to scroll the question to the top.
  const stage = `${messages.length} ${Boolean(found)} ${Boolean(content)}`;
  const showNewest = (behavior: ScrollBehavior) =>
    list.current?.querySelector('[data-newest]')?.scrollIntoView({ block: 'start', behavior });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new question comes into view; its answer is read from the top
  useEffect(() => {
    if (isBusy) showNewest('smooth');
  }, [stage]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever comes back to a long conversation goes on at its end
  useEffect(() => {
    if (messages.length > 2) showNewest('instant');
  }, [messages[0]?.id]);
  return (
    <div className={styles.conversation}>
      {messages.length === 0 && (
        <div className={styles.starters}>
          {starters.map(({ title, questions }) => (
            <Fragment key={title ?? ''}>
              {title && <b>{title}</b>}
              {questions.map((question) => (
                <Button key={question} className={styles.starter} onClick={() => void ask(question)}>
                  {question}
                </Button>
              ))}
            </Fragment>
          ))}
        </div>
      )}
      {messages.some(({ role, content }) => role === 'assistant' && content) && (
        <p className={styles.checkIt}>{t(texts.checkIt)}</p>
      )}
      <div ref={list} role="log" aria-label={t(texts.messages)} className={styles.messages}>
        {messages.map((message, i) =>
          message.role === 'user' ? (
            <p
              key={message.id}
              className={styles.question}
              data-newest={i === messages.length - 2 || undefined}
            >
              {message.content}
            </p>
          ) : (
            <Answer key={message.id} message={message} {...{ onOpen, textOf, passage, below }} />
          ),
        )}
      </div>
      <div className={styles.input}>
        <Textarea
          aria-label={placeholder}
          placeholder={placeholder}
          minRows={2}
          maxRows={6}
          autosize
          value={draft}
          onChange={({ currentTarget }) => useConversation.setState({ draft: currentTarget.value })}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
            event.preventDefault();
            void ask(draft);
          }}
        />
        {isBusy ? (
          <IconButton size={36} icon={Square} label={t(texts.stop)} onClick={stop} />
        ) : (
          <IconButton
            size={36}
            icon={SendHorizontal}
            label={t(texts.send)}
            disabled={!draft.trim()}
            onClick={() => void ask(draft)}
          />
        )}
        {messages.length > 0 && (
          <IconButton
            size={36}
            icon={startNew ? MessageSquarePlus : Eraser}
            label={startNew?.label ?? t(texts.clear)}
            onClick={startNew?.start ?? clear}
          />
        )}
      </div>
    </div>
  );
}

type AnswerProps = { message: ChatMessage } & Pick<
  ConversationProps,
  'onOpen' | 'textOf' | 'passage' | 'below'
>;

/** Memoised: a growing answer redraws none of those before it. */
const Answer = memo((props: AnswerProps) => {
  const { message, onOpen, textOf = (content) => content, passage, below: Below } = props;
  const { content, found = [], state, reason, readShare } = message;
  const t = useText();
  const hasFound = found.length > 0;
  const written = textOf(content);
  return (
    <div className={styles.answer}>
      {written && (
        <div className={styles.written}>
          <Sparkles size={16} aria-hidden />
          <AiMarkdownText text={written} hasVerdicts={false} />
        </div>
      )}
      {state === 'answering' && (
        <Waiting lines={1}>
          {readShare === undefined || content
            ? t(texts.thinking)
            : t(texts.reading, { percent: Math.round(100 * readShare) })}{' '}
          {hasFound && !content && t(texts.foundInstead)}
        </Waiting>
      )}
      {state === 'stopped' && <p className={styles.soft}>{t(texts.stopped)}</p>}
      {state === 'failed' && (
        <Notice signal={hasFound ? 'info' : 'warn'} title={t(content ? texts.brokeOff : texts.noModel)}>
          {!content && <div>{t(hasFound ? texts.foundInstead : texts.nothingFound)}</div>}
          {reason && <div className={styles.soft}>{t(reason)}</div>}
        </Notice>
      )}
      {Below && content && state !== 'answering' && <Below answer={content} isWhole={!state} />}
      {hasFound && <Found passages={found} {...{ onOpen, passage }} />}
    </div>
  );
});

interface FoundProps extends Pick<ConversationProps, 'onOpen' | 'passage'> {
  passages: readonly FoundPassage[];
}

const Found = ({ passages, onOpen, passage: Passage }: FoundProps) => (
  <ol className={styles.found}>
    {passages.map((passage, i) => (
      <li key={`${passage.section} ${passage.text}`}>
        {Passage ? (
          <Passage passage={passage} />
        ) : (
          <CitedPassage passage={passage} number={i + 1} onOpen={onOpen} />
        )}
      </li>
    ))}
  </ol>
);

interface CitedPassageProps extends Pick<ConversationProps, 'onOpen'> {
  passage: FoundPassage;
  /** As the answer cites it. */
  number: number;
}

function CitedPassage({ passage: { section, text, opens }, number, onOpen }: CitedPassageProps) {
  const heading = `[${number}] ${section}`;
  return (
    <>
      {opens && onOpen ? (
        <button type="button" className={styles.source} onClick={() => onOpen(opens)}>
          {heading}
        </button>
      ) : (
        <b>{heading}</b>
      )}
      <div>{text}</div>
    </>
  );
}
