import { useMemo } from 'react';
import type { LogEntry } from '../automatic/logbook';
import styles from './replay.module.css';
import { sampleReplaySpeeds } from './replayMeasures';

const [WIDTH, HEIGHT] = [320, 28];

/** The curve, and what lies below it. Both are broken where nothing is known. */
function curveOf(speeds: readonly (number | null)[]) {
  const top = Math.max(1, ...speeds.map((speed) => speed ?? 0));
  const stretches: [x: number, y: number][][] = [[]];
  for (const [i, speed] of speeds.entries()) {
    if (speed === null) stretches.push([]);
    else {
      const y = HEIGHT - (speed / top) * (HEIGHT - 2);
      stretches.at(-1)?.push([(i * WIDTH) / Math.max(1, speeds.length - 1), y]);
    }
  }
  const lines = stretches.flatMap((points) => {
    const [first] = points;
    return first ? { line: `M${points.join('L')}`, below: `V${HEIGHT}H${first[0]}Z` } : [];
  });
  return {
    line: lines.map(({ line }) => line).join(''),
    area: lines.map(({ line, below }) => line + below).join(''),
  };
}

interface ReplaySparklineProps {
  entries: readonly LogEntry[];
  /** How much has been played, from 0 to 1. */
  currentPct: number;
}

/** The speeds of the whole crossing, the played part in gold. */
export function ReplaySparkline({ entries, currentPct }: ReplaySparklineProps) {
  const { line, area } = useMemo(() => curveOf(sampleReplaySpeeds(entries)), [entries]);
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
        <path d={area} className={styles.area} />
        <path d={line} className={styles.played} />
      </svg>
      <path d={`M${played} 0V${HEIGHT}`} className={styles.played} />
    </svg>
  );
}
