/*
 * Shows a button that unfolds and folds a translated explanation below it; the open state is
 * local, so each panel's help starts closed and closes again when the component is unmounted.
 */
import { CircleHelp } from 'lucide-react';
import { useState } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import styles from './safety.module.css';
import { safetyHelp } from './safetyTexts';

/** Explains a panel to whoever asks. */
export function SafetyHelp({ text }: { text: Text }) {
  const t = useText();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div>
      <button type="button" className={styles.help} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <CircleHelp size={16} aria-hidden /> {t(isOpen ? safetyHelp.hideHelp : safetyHelp.showHelp)}
      </button>
      {isOpen && <p className={styles.helpText}>{t(text)}</p>}
    </div>
  );
}
