import { scaleLinear } from 'd3-scale';
import { linePath } from '../../core/kit/chart/plot';
import styles from './barometer.module.css';

const [WIDTH, HEIGHT, MARGIN] = [560, 64, 4];
/** Change in hectopascals, from the first value to the last, from which the line takes another colour. */
const WARNS = 4;
const ALARMS = 12;

/** The course of the pressure, the last value marked. */
export function PressureSparkline({ values }: { values: readonly number[] }) {
  const [first, last] = [values[0], values.at(-1)];
  if (first === undefined || last === undefined || values.length < 2) return null;
  const x = scaleLinear([0, values.length - 1], [MARGIN, WIDTH - MARGIN]);
  const y = scaleLinear([Math.min(...values), Math.max(...values)], [HEIGHT - MARGIN, MARGIN]);
  const change = Math.abs(last - first);
  const colour = change >= ALARMS ? 'danger' : change >= WARNS ? 'warn' : 'good';
  return (
    <svg
      className={styles.sparkline}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      style={{ color: `var(--${colour})` }}
      aria-hidden="true"
    >
      <path d={linePath(values.map((value, i) => [x(i), y(value)]))} />
      <circle cx={x(values.length - 1)} cy={y(last)} r={3.5} />
    </svg>
  );
}
