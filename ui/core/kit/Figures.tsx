import type { ReactNode } from 'react';
import styles from './kit.module.css';

export const UNKNOWN = '--';

interface Figure {
  label: string;
  /** Null if it is unknown. */
  value: string | number | null;
  unit?: string;
  /** An icon before a value that needs attention, because colour alone isn't enough. */
  icon?: ReactNode;
  /** The value's colour on the colour scale for its quantity, such as wind or depth. */
  scale?: string;
}

/** A panel's most important numbers, side by side. `underWay` makes them large enough to be read from the helm. */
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
