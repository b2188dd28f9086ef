import type { ReactNode } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import styles from './card.module.css';

export type FactRow = readonly [label: Text, value: ReactNode];

/** What is known of a place, line by line. What isn't known has no line. */
export function FactRows({ rows }: { rows: readonly FactRow[] }) {
  const t = useText();
  const known = rows.filter(([, value]) => value);
  return (
    known.length > 0 && (
      <dl className={styles.rows}>
        {known.map(([label, value]) => (
          <div key={t(label)}>
            <dt>{t(label)}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    )
  );
}
