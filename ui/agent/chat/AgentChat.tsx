import { History } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { DAVIVUS, ROUTES } from '../../catalogue/passages';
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
import { openFound } from '../openFound';
import { stripRoutePlanBlock } from '../plan/proposals';
import styles from './agent.module.css';
import { BelowAnswer } from './BelowAnswer';
import { ConversationHistory } from './ConversationHistory';
import { openConversations, startNewConversation, useAgentConversations } from './conversations';
import { AGENT_STARTER_GROUPS, COMMUNITY_STARTERS } from './starters';
import { useAgentChat } from './useAgentChat';

/** The search dialog gives the focus back to where it was when it closes. */
const AFTER_DIALOG_MS = 50;

/** The conversation with the navigation agent, in the sidebar or over the chart. */
export function AgentChat() {
  const t = useText();
  const [isHistory, setHistory] = useState(false);
  const box = useRef<HTMLDivElement>(null);
  const isEmpty = useAgentChat((s) => s.messages.length === 0);
  const hasCommunity = useHasCommunityPoints();
  const handed = useHandedQuestion((s) => s.text);
  useEffect(() => void openConversations(), []);
  useEffect(() => {
    if (handed === null) return;
    useAgentChat.setState({ draft: handed });
    useHandedQuestion.setState({ text: null });
    setHistory(false);
    setTimeout(() => box.current?.querySelector('textarea')?.focus(), AFTER_DIALOG_MS);
  }, [handed]);
  if (isHistory) return <ConversationHistory close={() => setHistory(false)} />;
  return (
    <div ref={box} className={styles.chat}>
      <Head onHistory={() => setHistory(true)} />
      {isEmpty && <Introduction />}
      <Conversation
        of={useAgentChat}
        placeholder={t(texts.placeholder)}
        starters={[...AGENT_STARTER_GROUPS, ...(hasCommunity ? [COMMUNITY_STARTERS] : [])].map(
          ({ title, questions }) => ({
            title: t(title),
            questions: Object.values(questions).map((question) => t(question)),
          }),
        )}
        onOpen={openFound}
        textOf={stripRoutePlanBlock}
        startNew={{ label: t(history.startNew), start: startNewConversation }}
        below={BelowAnswer}
      />
    </div>
  );
}

/** Which model answers, and the way to earlier conversations. */
function Head({ onHistory }: { onHistory: () => void }) {
  const t = useText();
  const hasHistory = useAgentConversations((s) => s.conversations.length > 0);
  const [name, setName] = useState<string | null>();
  useEffect(() => {
    let isShown = true;
    void loadedModelName().then((found) => isShown && setName(found));
    return () => {
      isShown = false;
    };
  }, []);
  return (
    <div className={styles.head}>
      {name !== undefined && <Chip>{name ?? t(model.none)}</Chip>}
      {hasHistory && <IconButton icon={History} label={t(history.title)} size={36} onClick={onHistory} />}
    </div>
  );
}

function Introduction() {
  const t = useText();
  const points = useCommunityPoints((s) => s.pois.length);
  const known = [
    t(texts.statRoutes, { count: ROUTES.length }),
    t(texts.statVoyages, { count: DAVIVUS.length }),
    t(texts.statCountries, { count: DESTINATIONS.length }),
    t(texts.statHarbours, { count: SEASEEK_POIS.length }),
    ...(points > 0 ? [t(texts.statCommunity, { count: points })] : []),
  ];
  return (
    <>
      <p className={styles.intro}>{t(texts.intro)}</p>
      <div className={styles.known}>
        {known.map((figure) => (
          <Chip key={figure}>{figure}</Chip>
        ))}
      </div>
    </>
  );
}
