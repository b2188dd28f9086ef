import styles from './barometer.module.css';

interface PressureSparklineProps {
  values: readonly number[];
  width?: number;
  height?: number;
}

/** Change in hectopascals, from the first value to the last, from which the line takes another colour. */
const WARNS = 4;
const ALARMS = 12;

/** The course of the pressure, the last value marked. */
export function PressureSparkline({ values, width = 560, height = 64 }: PressureSparklineProps) {
  const [first, last] = [values[0], values.at(-1)];
  if (first === undefined || last === undefined || values.length < 2) return null;
  const lowest = Math.min(...values);
  const range = Math.max(...values) - lowest || 1;
  const at = (value: number, i: number): [number, number] => [
    4 + (i / (values.length - 1)) * (width - 8),
    4 + (1 - (value - lowest) / range) * (height - 8),
  ];
  const change = Math.abs(last - first);
  const colour = change >= ALARMS ? 'danger' : change >= WARNS ? 'warn' : 'good';
  const [x, y] = at(last, values.length - 1);
  return (
    <svg
      className={styles.sparkline}
      viewBox={`0 0 ${width} ${height}`}
      style={{ color: `var(--${colour})` }}
      aria-hidden="true"
    >
      <polyline
        points={values
          .map((value, i) =>
            at(value, i)
              .map((n) => n.toFixed(1))
              .join(),
          )
          .join(' ')}
      />
      <circle cx={x} cy={y} r={3.5} />
    </svg>
  );
}
