import type { ReactNode } from 'react';
import kit from '../core/kit/kit.module.css';
import styles from './weather.module.css';

/** A row of choices, as chips or buttons, with a label before them. */
export function ChoiceRow({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <div className={styles.choiceRow}>
      <span className={kit.soft}>{label}</span>
      <div className={styles.choices}>{children}</div>
    </div>
  );
}
