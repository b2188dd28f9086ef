/*
 * Keeps an explanation folded until its button is pressed, and translates both the button and the
 * text when rendering.
 */
import { CircleHelp } from 'lucide-react';
import { useState } from 'react';
import { type Text, useText } from '../i18n/texts';
import styles from './kit.module.css';
import { help } from './texts';

/** A button that unfolds an explanation of the panel. */
export function PanelHelp({ text }: { text: Text }) {
  const t = useText();
  // Local to each instance, so the help is folded again after a remount.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div>
      <button type="button" className={styles.help} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <CircleHelp size={16} aria-hidden /> {t(isOpen ? help.hide : help.show)}
      </button>
      {isOpen && <p className={styles.helpText}>{t(text)}</p>}
    </div>
  );
}
