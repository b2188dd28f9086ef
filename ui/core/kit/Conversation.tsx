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

/** A group of suggested questions. */
export interface Starters {
  title?: string;
  questions: readonly string[];
}

interface ConversationProps {
  /** Made with `createConversation`. */
  conversation: UseConversation;
  placeholder: string;
  /** Suggested questions, shown while the conversation is empty. */
  starters: readonly Starters[];
  /** Opens the source of a cited passage. Gets the passage's field `opens`, which identifies that source. */
  onOpen?: (opens: string) => void;
  /** Returns the part of a reply that is shown: for replies that also contain data for the program. */
  textOf?: (content: string) => string;
  /** Replaces the default view of a found passage, which shows the number by which the reply cites it. */
  passage?: ComponentType<{ passage: FoundPassage }>;
  /** For conversations that are stored: starts a new one. Without it the button clears the conversation. */
  startNew?: { label: string; start: () => void };
  /** Shown below each reply once it has ended. `isWhole` is false if it broke off or was stopped. */
  below?: ComponentType<{ reply: string; isWhole: boolean }>;
}

/**
 * A conversation with the language model: the questions, its replies with the passages that they cite, and the input.
 */
export function Conversation(props: ConversationProps) {
  const { conversation: useConversation, placeholder, starters, startNew } = props;
  const hasReply = useConversation(({ messages }) =>
    messages.some(({ role, content }) => role === 'assistant' && content),
  );
  const isEmpty = useConversation(({ messages }) => messages.length === 0);
  const t = useText();
  return (
    <div className={styles.conversation}>
      {isEmpty && <StarterQuestions starters={starters} onAsk={useConversation.getState().ask} />}
      {hasReply && <p className={styles.checkIt}>{t(texts.checkIt)}</p>}
      <Messages {...props} />
      <QuestionInput conversation={useConversation} placeholder={placeholder} startNew={startNew} />
    </div>
  );
}

interface StarterQuestionsProps {
  starters: readonly Starters[];
  onAsk: (question: string) => void;
}

const StarterQuestions = ({ starters, onAsk }: StarterQuestionsProps) => (
  <div className={styles.starters}>
    {starters.map(({ title, questions }) => (
      <Fragment key={title ?? ''}>
        {title && <b>{title}</b>}
        {questions.map((question) => (
          <Button key={question} className={styles.starter} onClick={() => onAsk(question)}>
            {question}
          </Button>
        ))}
      </Fragment>
    ))}
  </div>
);

/** All messages. Scrolls a new question to the top, so that its reply is read from the beginning. */
function Messages({ conversation: useConversation, onOpen, textOf, passage, below }: ConversationProps) {
  const t = useText();
  const messages = useConversation((s) => s.messages);
  const isBusy = isAnswering({ messages });
  const list = useRef<HTMLDivElement>(null);
  const { found, content, state } = messages.at(-1) ?? {};
  // Scrolls again as the reply grows: below a new question there is no room yet to scroll it to the top.
  const stage = `${messages.length} ${found?.length} ${content ? 'written' : state}`;
  const hasOnlyFound = state === 'failed' && !content;
  const scrollToNewest = (behavior: ScrollBehavior) =>
    list.current?.querySelector('[data-newest]')?.scrollIntoView({ block: 'start', behavior });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only at a new stage
  useEffect(() => {
    if (isBusy || hasOnlyFound) scrollToNewest('smooth');
  }, [stage]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when a conversation is opened
  useEffect(() => {
    if (messages.length > 2) scrollToNewest('instant');
  }, [messages[0]?.id]);
  return (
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
          <Reply
            key={message.id}
            message={message}
            onOpen={onOpen}
            textOf={textOf}
            passage={passage}
            below={below}
          />
        ),
      )}
    </div>
  );
}

/** The text field with its buttons. Enter sends, Shift+Enter begins a new line. */
function QuestionInput(props: Pick<ConversationProps, 'conversation' | 'placeholder' | 'startNew'>) {
  const { conversation: useConversation, placeholder, startNew } = props;
  const t = useText();
  const { messages, draft, ask, stop, clear } = useConversation();
  return (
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
      {isAnswering({ messages }) ? (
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
  );
}

type ReplyProps = { message: ChatMessage } & Pick<
  ConversationProps,
  'onOpen' | 'textOf' | 'passage' | 'below'
>;

/** Memoised, so that a growing reply doesn't redraw the earlier ones. */
const Reply = memo((props: ReplyProps) => {
  const { message, onOpen, textOf = (content) => content, passage, below: Below } = props;
  const { content, found: passages = [], state, reason, readShare } = message;
  const t = useText();
  const hasPassages = passages.length > 0;
  const written = textOf(content);
  return (
    <div className={styles.reply}>
      {written && (
        <div className={styles.written}>
          <Sparkles size={16} aria-hidden />
          <AiMarkdownText text={written} highlightsVerdicts={false} />
        </div>
      )}
      {state === 'answering' && (
        <Waiting lines={1}>
          {readShare === undefined || content
            ? t(texts.thinking)
            : t(texts.reading, { percent: Math.round(100 * readShare) })}{' '}
          {hasPassages && !content && t(texts.foundInstead)}
        </Waiting>
      )}
      {state === 'stopped' && <p className={styles.soft}>{t(texts.stopped)}</p>}
      {state === 'failed' && (
        <Notice signal={hasPassages ? 'info' : 'warn'} title={t(content ? texts.brokeOff : texts.noModel)}>
          {!content && <div>{t(hasPassages ? texts.foundInstead : texts.nothingFound)}</div>}
          {reason && <div className={styles.soft}>{t(reason)}</div>}
        </Notice>
      )}
      {Below && content && state !== 'answering' && <Below reply={content} isWhole={!state} />}
      {hasPassages && <Passages passages={passages} onOpen={onOpen} passage={passage} />}
    </div>
  );
});

interface PassagesProps extends Pick<ConversationProps, 'onOpen' | 'passage'> {
  passages: readonly FoundPassage[];
}

const Passages = ({ passages, onOpen, passage: Passage }: PassagesProps) => (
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
  /** The number by which the reply cites it. */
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
