import type { ReactNode } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import styles from './card.module.css';

export type FactRow = readonly [label: Text, value: ReactNode];

/** A table of labels and values. Rows without a value are left out. */
export function FactRows({ rows }: { rows: readonly FactRow[] }) {
  const t = useText();
  const filledRows = rows.filter(([, value]) => value);
  return (
    filledRows.length > 0 && (
      <dl className={styles.rows}>
        {filledRows.map(([label, value]) => (
          <div key={t(label)}>
            <dt>{t(label)}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    )
  );
}
