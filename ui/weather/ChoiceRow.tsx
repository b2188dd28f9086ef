import type { ReactNode } from 'react';
import styles from './weather.module.css';

/** A line of the panel: what is chosen, and the choices. */
export function ChoiceRow({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <div className={styles.choiceRow}>
      <span className={styles.soft}>{label}</span>
      <div className={styles.choices}>{children}</div>
    </div>
  );
}
