import { Button } from '@mantine/core';
import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import styles from '../instruments/instruments.module.css';
import { autopilot } from '../texts';

export interface Question {
  text: string;
  confirmed: () => void;
}

interface ConfirmationProps {
  question: Question;
  /** Takes the question away, or puts another in its place. */
  onAsk: (next: Question | null) => void;
}

/** An answered question stays so long: the second click of a double click must not fall on what steers the boat. */
const STAYS_MS = 400;

/** Stands in place of the controls: nothing else can be pressed before it is answered. */
export function Confirmation({ question, onAsk }: ConfirmationProps) {
  const t = useText();
  const [answered, setAnswered] = useState<Question | null>(null);
  const isAnswered = answered === question;
  useEffect(() => {
    if (!isAnswered) return;
    const timer = setTimeout(onAsk, STAYS_MS, null);
    return () => clearTimeout(timer);
  }, [isAnswered, onAsk]);
  const confirm = () => {
    setAnswered(question);
    question.confirmed();
  };
  return (
    <div className={styles.question} role="alertdialog" aria-label={question.text}>
      <strong>{question.text}</strong>
      <div className={styles.buttons}>
        <Button h={44} variant="filled" disabled={isAnswered} onClick={confirm}>
          {t(autopilot.confirm)}
        </Button>
        <Button h={44} disabled={isAnswered} onClick={() => setAnswered(question)}>
          {t(autopilot.cancel)}
        </Button>
      </div>
    </div>
  );
}
