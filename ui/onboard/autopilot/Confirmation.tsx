import { Button } from '@mantine/core';
import { useEffect, useEffectEvent, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import styles from '../instruments/instruments.module.css';
import { autopilot } from './autopilotTexts';

export interface Question {
  text: string;
  confirmed: () => void;
}

interface ConfirmationProps {
  question: Question;
  onClose: () => void;
}

/**
 * The question stays for this time after the answer. Otherwise the second click of a double click would hit a button of the
 * autopilot below it.
 */
const STAYS_MS = 400;

/** Asks for confirmation of a command to the autopilot. Takes the place of its buttons until it is answered. */
export function Confirmation({ question, onClose }: ConfirmationProps) {
  const t = useText();
  const [answered, setAnswered] = useState<Question | null>(null);
  const isAnswered = answered === question;
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isAnswered) return;
    const timer = setTimeout(() => close(), STAYS_MS);
    return () => clearTimeout(timer);
  }, [isAnswered]);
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
