import { Button } from '@mantine/core';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import styles from '../instruments/instruments.module.css';
import { autopilot } from './autopilotTexts';

export interface Question {
  text: string;
  /** Called if the sailor confirms. */
  confirmed: () => void;
}

interface ConfirmationProps {
  question: Question;
  onClose: () => void;
  /** Buttons that must stay in reach. */
  children?: ReactNode;
}

/**
 * Delay before an answered question closes. Without it, the second click of a double click would hit the autopilot's button that
 * appears in place of the question.
 */
const CLOSE_DELAY_MS = 400;

/** On a small screen the bar is scrolled, and with two autopilots one covers the other. */
const scrollHere = (element: HTMLElement | null) =>
  element?.scrollIntoView({ block: 'nearest', inline: 'nearest' });

/** Asks for confirmation of a command to the autopilot. Replaces the autopilot's buttons until it is answered. */
export function Confirmation({ question, onClose, children }: ConfirmationProps) {
  const t = useText();
  const [answeredQuestion, setAnsweredQuestion] = useState<Question | null>(null);
  const isAnswered = answeredQuestion === question;
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isAnswered) return;
    const timer = setTimeout(() => close(), CLOSE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isAnswered]);
  const confirm = () => {
    setAnsweredQuestion(question);
    question.confirmed();
  };
  return (
    <div ref={scrollHere} className={styles.question} role="alertdialog" aria-label={question.text}>
      <strong>{question.text}</strong>
      <div className={styles.buttons}>
        <Button h={44} variant="filled" disabled={isAnswered} onClick={confirm}>
          {t(autopilot.confirm)}
        </Button>
        <Button h={44} disabled={isAnswered} onClick={() => setAnsweredQuestion(question)}>
          {t(autopilot.cancel)}
        </Button>
        {children}
      </div>
    </div>
  );
}
