import { type ReactNode, useState } from 'react';
import styles from './kit.module.css';

/** A part of a panel that can be unfolded. Its content is only rendered while it is open. */
export function Fold({ head, children }: { head: ReactNode; children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <details className={styles.fold} onToggle={(event) => setIsOpen(event.currentTarget.open)}>
      <summary>{head}</summary>
      {isOpen && children}
    </details>
  );
}
