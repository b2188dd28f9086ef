import { scaleLinear } from 'd3-scale';
import { linePath } from '../../core/kit/chart/plot';
import styles from './barometer.module.css';

const WIDTH = 560;
const HEIGHT = 64;
const MARGIN = 4;
/** Minimum changes from the first to the last value for a yellow line, and for a red one. */
const WARN_HPA = 4;
const DANGER_HPA = 12;

/** Line chart of the last day's pressure, with a dot on the latest value. */
export function PressureSparkline({ values }: { values: readonly number[] }) {
  const first = values[0];
  const last = values.at(-1);
  if (first === undefined || last === undefined || values.length < 2) return null;
  const x = scaleLinear([0, values.length - 1], [MARGIN, WIDTH - MARGIN]);
  const y = scaleLinear([Math.min(...values), Math.max(...values)], [HEIGHT - MARGIN, MARGIN]);
  const changeHpa = Math.abs(last - first);
  const signal = changeHpa >= DANGER_HPA ? 'danger' : changeHpa >= WARN_HPA ? 'warn' : 'good';
  return (
    <svg
      className={styles.sparkline}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      style={{ color: `var(--${signal})` }}
      aria-hidden="true"
    >
      <path d={linePath(values.map((value, i) => [x(i), y(value)]))} />
      <circle cx={x(values.length - 1)} cy={y(last)} r={3.5} />
    </svg>
  );
}
