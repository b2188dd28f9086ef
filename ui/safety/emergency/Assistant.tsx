import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Conversation } from '../../core/kit/Conversation';
import { StateMark } from '../../core/kit/signals';
import styles from './emergency.module.css';
import { starters, emergency as texts } from './emergencyTexts';
import { isRagAvailable, subscribeRagStatus } from './handbookSearch';
import { useEmergencyChat } from './useEmergencyChat';

export function Assistant() {
  const t = useText();
  return (
    <>
      <p className={styles.soft}>{t(texts.aiHint)}</p>
      <HandbookState />
      <Conversation
        of={useEmergencyChat}
        placeholder={t(texts.aiPlaceholder)}
        starters={[{ questions: Object.values(starters).map((question) => t(question)) }]}
      />
    </>
  );
}

function HandbookState() {
  const t = useText();
  const [isAvailable, setAvailable] = useState<boolean | null>(null);
  useEffect(() => {
    let isShown = true;
    void isRagAvailable().then((is) => isShown && setAvailable(is));
    const unsubscribe = subscribeRagStatus(setAvailable);
    return () => {
      isShown = false;
      unsubscribe?.();
    };
  }, []);
  if (isAvailable === null) return <StateMark condition="starting">{t(texts.ragChecking)}</StateMark>;
  return (
    <StateMark condition={isAvailable ? 'connected' : 'off'}>
      {t(isAvailable ? texts.ragOnline : texts.ragOffline)}
    </StateMark>
  );
}
