import { History } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { DAVIVUS, ROUTES } from '../../catalogue/passages';
import { asyncEffect } from '../../core/asyncEffect';
import { useText } from '../../core/i18n/texts';
import { Conversation } from '../../core/kit/Conversation';
import { IconButton } from '../../core/kit/IconButton';
import { Chip } from '../../core/kit/signals';
import { loadedModelName } from '../../core/net/languageModel';
import { useHandedQuestion } from '../../core/session/askAgent';
import { DESTINATIONS } from '../../countries/destinations';
import { useCommunityPoints } from '../../harbours/community/activeCaptain';
import { useHasCommunityPoints } from '../../harbours/community/useHasCommunityPoints';
import { SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';
import { history, model, chat as texts } from '../agentTexts';
import { openSource } from '../openSource';
import { stripRoutePlanBlock } from '../plan/proposals';
import { AnswerActions } from './AnswerActions';
import styles from './agent.module.css';
import { ConversationHistory } from './ConversationHistory';
import { openConversations, startNewConversation, useAgentConversations } from './conversations';
import { AGENT_STARTER_GROUPS, COMMUNITY_STARTERS } from './starters';
import { useAgentChat } from './useAgentChat';

/**
 * Delay before the text field is focused: a question can come from the search dialog, which restores the focus as it closes.
 */
const FOCUS_DELAY_MS = 50;

/** The conversation with the navigation agent, in the sidebar or over the chart. */
export function AgentChat() {
  const t = useText();
  const [isHistoryShown, setHistoryShown] = useState(false);
  const chatElement = useRef<HTMLDivElement>(null);
  const isEmpty = useAgentChat((s) => s.messages.length === 0);
  const hasCommunity = useHasCommunityPoints();
  const handedQuestion = useHandedQuestion((s) => s.text);
  useEffect(() => void openConversations(), []);
  useEffect(() => {
    if (handedQuestion === null) return;
    useAgentChat.setState({ draft: handedQuestion });
    useHandedQuestion.setState({ text: null });
    setHistoryShown(false);
    setTimeout(() => chatElement.current?.querySelector('textarea')?.focus(), FOCUS_DELAY_MS);
  }, [handedQuestion]);
  if (isHistoryShown) return <ConversationHistory close={() => setHistoryShown(false)} />;
  return (
    <div ref={chatElement} className={styles.chat}>
      <Head onHistory={() => setHistoryShown(true)} />
      {isEmpty && <Introduction />}
      <Conversation
        conversation={useAgentChat}
        placeholder={t(texts.placeholder)}
        starters={[...AGENT_STARTER_GROUPS, ...(hasCommunity ? [COMMUNITY_STARTERS] : [])].map(
          ({ title, questions }) => ({
            title: t(title),
            questions: Object.values(questions).map((question) => t(question)),
          }),
        )}
        onOpen={openSource}
        textOf={stripRoutePlanBlock}
        startNew={{ label: t(history.startNew), start: startNewConversation }}
        below={AnswerActions}
      />
    </div>
  );
}

/** The name of the language model, and the button for earlier conversations. */
function Head({ onHistory }: { onHistory: () => void }) {
  const t = useText();
  const hasHistory = useAgentConversations((s) => s.conversations.length > 0);
  const [modelName, setModelName] = useState<string | null>();
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const name = await loadedModelName();
        if (!signal.aborted) setModelName(name);
      }),
    [],
  );
  return (
    <div className={styles.head}>
      {modelName !== undefined && <Chip>{modelName ?? t(model.none)}</Chip>}
      {hasHistory && <IconButton icon={History} label={t(history.title)} size={36} onClick={onHistory} />}
    </div>
  );
}

/**
 * Shown above an empty conversation: how many passages, voyages of several passages (davivus), countries, and harbours of the
 * built-in pilot guide (SeaSeek) the agent has texts about.
 */
function Introduction() {
  const t = useText();
  const points = useCommunityPoints((s) => s.pois.length);
  const figures = [
    t(texts.statRoutes, { count: ROUTES.length }),
    t(texts.statVoyages, { count: DAVIVUS.length }),
    t(texts.statCountries, { count: DESTINATIONS.length }),
    t(texts.statHarbours, { count: SEASEEK_POIS.length }),
    ...(points > 0 ? [t(texts.statCommunity, { count: points })] : []),
  ];
  return (
    <>
      <p className={styles.intro}>{t(texts.intro)}</p>
      <div className={styles.chips}>
        {figures.map((figure) => (
          <Chip key={figure}>{figure}</Chip>
        ))}
      </div>
    </>
  );
}
