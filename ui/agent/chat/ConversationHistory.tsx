import { Button } from '@mantine/core';
import { ArrowLeft, MessageSquarePlus, Trash2 } from 'lucide-react';
import { formatDate } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Row, RowButton } from '../../core/kit/lists';
import { Empty } from '../../core/kit/phases';
import { history as texts } from '../agentTexts';
import styles from './agent.module.css';
import {
  deleteConversation,
  selectConversation,
  startNewConversation,
  useAgentConversations,
} from './conversations';

/** The list of saved conversations, the most recently begun first. */
export function ConversationHistory({ close }: { close: () => void }) {
  const t = useText();
  const { conversations, activeId } = useAgentConversations();
  const closeAfter = (action: () => void) => () => {
    action();
    close();
  };
  return (
    <div className={styles.chat}>
      <div className={styles.head}>
        <IconButton icon={ArrowLeft} label={t(texts.back)} size={36} onClick={close} />
        <b className={styles.title}>{t(texts.title)}</b>
      </div>
      {conversations.length === 0 && <Empty>{t(texts.none)}</Empty>}
      <div>
        {conversations.map(({ id, title, updatedAt, messages }) => (
          <Row
            key={id}
            chosen={id === activeId}
            actions={
              <IconButton
                icon={Trash2}
                label={t(texts.remove, { title })}
                onClick={() => deleteConversation(id)}
              />
            }
          >
            <RowButton onClick={closeAfter(() => selectConversation(id))}>
              <span className={styles.entry}>
                <span className={styles.name}>{title}</span>
                <span className={styles.about}>
                  {`${formatDate(Date.parse(updatedAt), { day: 'numeric', month: 'short', year: 'numeric' })} · ${t(texts.messages, { count: messages.length })}`}
                </span>
              </span>
            </RowButton>
          </Row>
        ))}
      </div>
      <Button
        leftSection={<MessageSquarePlus size={16} aria-hidden />}
        onClick={closeAfter(startNewConversation)}
      >
        {t(texts.startNew)}
      </Button>
    </div>
  );
}
