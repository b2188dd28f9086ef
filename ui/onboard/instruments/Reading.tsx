import { memo, type ReactNode } from 'react';
import { normalizeAngle360 } from '../../../common/angles';
import { Tooltip } from '../../core/kit/Tooltip';
import styles from './instruments.module.css';

interface ReadingProps {
  label: string;
  tooltip: string;
  /** Formatted, always with the same number of decimals; null when unknown. */
  value: string | null;
  unknown?: string;
  unit?: string;
  /** The value's colour. */
  scale?: string;
  /** Age of an old value, as text. */
  age?: string;
}

/** A value below its label. An old one is faded and shows its age. */
export const Reading = memo(({ label, tooltip, value, unknown = '--', unit, scale, age }: ReadingProps) => {
  const isOld = value !== null && age !== undefined;
  return (
    <Tooltip content={tooltip} position="top">
      <div className={styles.reading}>
        <div className={isOld ? styles.old : styles.soft}>
          {label}
          {isOld && <span className={styles.age}>{age}</span>}
        </div>
        <div className={styles.value}>
          {value === null ? (
            <span className={styles.soft}>{unknown}</span>
          ) : (
            <span
              className={`${scale ? 'scaled' : ''} ${isOld ? styles.faded : ''}`}
              style={scale ? { ['--scale' as string]: scale } : undefined}
            >
              {value}
            </span>
          )}
          {unit && <small> {unit}</small>}
        </div>
      </div>
    </Tooltip>
  );
});

/** A direction with three digits: "007°". */
export function threeFigures(degrees: number | null): string | null {
  if (degrees === null) return null;
  return `${String(normalizeAngle360(Math.round(degrees))).padStart(3, '0')}°`;
}

interface InstrumentProps {
  title: string;
  note?: ReactNode;
  /** The instrument steers the boat, as an autopilot does. It stays visible when the bar is scrolled. */
  steers?: boolean;
  children: ReactNode;
}

/** The frame of an instrument in the bar. */
export function Instrument({ title, note, steers, children }: InstrumentProps) {
  return (
    <section className={`${styles.instrument} ${steers ? styles.steering : ''}`} aria-label={title}>
      <header>
        <h3>{title}</h3>
        {note}
      </header>
      {children}
    </section>
  );
}
