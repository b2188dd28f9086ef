import { scaleLinear } from 'd3-scale';
import { useMemo } from 'react';
import { areaPath, linePath } from '../../core/kit/chart/plot';
import type { LogEntry } from '../automatic/logbook';
import styles from './replay.module.css';
import { sampleReplaySpeeds } from './replayMeasures';

const WIDTH = 320;
const HEIGHT = 28;

/** Returns the paths of the curve and the area below it, with gaps for unknown speeds. */
function curveOf(speeds: readonly (number | null)[]) {
  const x = scaleLinear([0, Math.max(1, speeds.length - 1)], [0, WIDTH]);
  const y = scaleLinear([0, Math.max(1, ...speeds.map((speed) => speed ?? 0))], [HEIGHT, 2]);
  const points = speeds.map((speed, i) => [x(i), speed === null ? null : y(speed)] as const);
  return { line: linePath(points), area: areaPath(points, HEIGHT) };
}

interface ReplaySparklineProps {
  entries: readonly LogEntry[];
  /** The played share of the crossing, 0 to 1. */
  currentPct: number;
}

/** A small curve of the crossing's speeds, with the played part in gold. */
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
