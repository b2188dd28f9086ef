import { scaleLinear } from 'd3-scale';
import styles from './chart.module.css';
import { areaPath, linePath } from './plot';

interface SparklineProps {
  values: readonly number[];
  /** The values at the lower and the upper edge. */
  domain: readonly [from: number, to: number];
  height: number;
  colour: string;
  isFilled?: boolean;
}

const WIDTH = 100;

/** A small curve without axes. It fills the width of its container. */
export function Sparkline({ values, domain, height, colour, isFilled }: SparklineProps) {
  if (values.length < 2) return null;
  const x = scaleLinear([0, values.length - 1], [0, WIDTH]);
  const y = scaleLinear(domain, [height, 0]).clamp(true);
  const points = values.map((value, i) => [x(i), y(value)] as const);
  return (
    <svg
      className={styles.sparkline}
      viewBox={`0 0 ${WIDTH} ${height}`}
      height={height}
      preserveAspectRatio="none"
      style={{ color: colour }}
      aria-hidden="true"
    >
      {isFilled && <path className={styles.below} d={areaPath(points, height)} />}
      <path d={linePath(points)} />
    </svg>
  );
}
