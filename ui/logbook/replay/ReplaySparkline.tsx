import { useMemo } from 'react';
import type { LogEntry } from '../automatic/logbook';
import styles from './replay.module.css';
import { sampleReplaySpeeds } from './replayMeasures';

const [WIDTH, HEIGHT] = [320, 28];

interface ReplaySparklineProps {
  entries: readonly LogEntry[];
  /** How much has been played, from 0 to 1. */
  currentPct: number;
}

/** The speeds of the whole crossing, the played part in gold. */
export function ReplaySparkline({ entries, currentPct }: ReplaySparklineProps) {
  const line = useMemo(() => {
    const speeds = sampleReplaySpeeds(entries);
    const top = Math.max(1, ...speeds);
    const place = (speed: number, i: number) =>
      `${((i * WIDTH) / (speeds.length - 1)).toFixed(1)} ${(HEIGHT - (speed / top) * (HEIGHT - 2)).toFixed(1)}`;
    return speeds.length < 2 ? null : `M${speeds.map(place).join('L')}`;
  }, [entries]);
  if (!line) return null;
  const played = currentPct * WIDTH;
  return (
    <svg
      className={styles.sparkline}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      aria-hidden="true"
    >
      <path d={line} className={styles.ahead} />
      <svg width={played} height={HEIGHT} aria-hidden="true">
        <path d={`${line}V${HEIGHT}H0Z`} className={styles.area} />
        <path d={line} className={styles.played} />
      </svg>
      <path d={`M${played} 0V${HEIGHT}`} className={styles.played} />
    </svg>
  );
}
