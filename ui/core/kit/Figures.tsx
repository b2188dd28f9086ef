import type { ReactNode } from 'react';
import styles from './kit.module.css';

export const UNKNOWN = '--';

interface Figure {
  label: string;
  /** Unknown is null, never 0. */
  value: string | number | null;
  unit?: string;
  /** "warn" and "danger" also show their shape. */
  icon?: ReactNode;
  /** A colour of its scale. */
  scale?: string;
}

/** The few numbers that decide, side by side. */
export function Figures({ figures, underWay }: { figures: readonly Figure[]; underWay?: boolean }) {
  return (
    <dl className={`${styles.figures} ${underWay ? styles.underWay : ''}`} style={{ margin: 0 }}>
      {figures.map(({ label, value, unit, icon, scale }) => (
        <div className={styles.figure} key={label}>
          <dt className={styles.figureLabel}>{label}</dt>
          <dd className={styles.figureValue} style={{ margin: 0 }}>
            {icon}
            {value === null ? (
              <span className={styles.soft}>{UNKNOWN}</span>
            ) : (
              <span
                className={scale ? 'scaled' : undefined}
                style={scale ? { ['--scale' as string]: scale } : undefined}
              >
                {value}
              </span>
            )}
            {unit && <span className={styles.unit}> {unit}</span>}
          </dd>
        </div>
      ))}
    </dl>
  );
}
