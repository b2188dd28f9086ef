import { useEffect, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import { useText } from '../../core/i18n/texts';
import { Conversation } from '../../core/kit/Conversation';
import { StateMark } from '../../core/kit/signals';
import styles from './emergency.module.css';
import { starters, emergency as texts } from './emergencyTexts';
import { isRagAvailable, subscribeRagStatus } from './handbookSearch';
import { useEmergencyChat } from './useEmergencyChat';

/** The chat with the emergency navigator, which answers from the handbook. */
export function Assistant() {
  const t = useText();
  return (
    <>
      <p className={styles.soft}>{t(texts.aiHint)}</p>
      <SearchServiceState />
      <Conversation
        conversation={useEmergencyChat}
        placeholder={t(texts.aiPlaceholder)}
        starters={[{ questions: Object.values(starters).map((question) => t(question)) }]}
      />
    </>
  );
}

/** Shows whether the host's search service runs. Without it the page searches the handbook itself. */
function SearchServiceState() {
  const t = useText();
  const [isAvailable, setAvailable] = useState<boolean | null>(null);
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const isRunning = await isRagAvailable();
        if (!signal.aborted) setAvailable(isRunning);
      }),
    [],
  );
  useEffect(() => subscribeRagStatus(setAvailable), []);
  if (isAvailable === null) return <StateMark condition="starting">{t(texts.ragChecking)}</StateMark>;
  return (
    <StateMark condition={isAvailable ? 'connected' : 'off'}>
      {t(isAvailable ? texts.ragOnline : texts.ragOffline)}
    </StateMark>
  );
}
