import { useEffect } from 'react';
import { DAVIVUS, ROUTES } from '../../catalogue/passages';
import { useText } from '../../core/i18n/texts';
import { Conversation } from '../../core/kit/Conversation';
import { Chip } from '../../core/kit/signals';
import { DESTINATIONS } from '../../countries/destinations';
import { SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';
import { chat as texts } from '../agentTexts';
import { useHandedQuestion } from '../askAgent';
import { openFound } from '../openFound';
import { stripRoutePlanBlock } from '../plan/proposals';
import styles from './agent.module.css';
import { BelowAnswer } from './BelowAnswer';
import { AGENT_STARTER_GROUPS } from './starters';
import { useAgentChat } from './useAgentChat';

/** The conversation with the navigation agent, in the sidebar or over the chart. */
export function AgentChat() {
  const t = useText();
  const isEmpty = useAgentChat((s) => s.messages.length === 0);
  const handed = useHandedQuestion((s) => s.text);
  useEffect(() => {
    if (handed === null) return;
    useAgentChat.setState({ draft: handed });
    useHandedQuestion.setState({ text: null });
  }, [handed]);
  return (
    <div className={styles.chat}>
      {isEmpty && <Introduction />}
      <Conversation
        of={useAgentChat}
        placeholder={t(texts.placeholder)}
        starters={AGENT_STARTER_GROUPS.map(({ title, questions }) => ({
          title: t(title),
          questions: Object.values(questions).map((question) => t(question)),
        }))}
        onOpen={openFound}
        textOf={stripRoutePlanBlock}
        below={BelowAnswer}
      />
    </div>
  );
}

function Introduction() {
  const t = useText();
  const known = [
    t(texts.statRoutes, { count: ROUTES.length }),
    t(texts.statVoyages, { count: DAVIVUS.length }),
    t(texts.statCountries, { count: DESTINATIONS.length }),
    t(texts.statHarbours, { count: SEASEEK_POIS.length }),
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
