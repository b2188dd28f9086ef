import { Button } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import styles from '../instruments/instruments.module.css';
import { autopilot } from '../texts';

export interface Question {
  text: string;
  confirmed: () => void;
}

interface ConfirmationProps {
  question: Question;
  disabled?: boolean;
  onClose: () => void;
}

/** Stands in place of the controls: nothing else can be pressed before it is answered. */
export function Confirmation({ question, disabled, onClose }: ConfirmationProps) {
  const t = useText();
  const confirm = () => {
    question.confirmed();
    onClose();
  };
  return (
    <div className={styles.question} role="alertdialog" aria-label={question.text}>
      <strong>{question.text}</strong>
      <div className={styles.buttons}>
        <Button size="lg" variant="filled" disabled={disabled} onClick={confirm}>
          {t(autopilot.confirm)}
        </Button>
        <Button size="lg" onClick={onClose}>
          {t(autopilot.cancel)}
        </Button>
      </div>
    </div>
  );
}
