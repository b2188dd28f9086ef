import type { CSSProperties } from 'react';
import styles from './chart.module.css';
import { edgesOf, type Plot } from './plot';

/** Lines across the plot at some values, which stand at its left edge. */
export function ValueLines(props: { plot: Plot; values: readonly number[]; unit?: string }) {
  const { plot, values, unit = '' } = props;
  const { left, right } = edgesOf(plot);
  return values.map((value) => {
    const y = plot.y(value);
    return (
      <g key={value}>
        <path className={styles.grid} d={`M${left} ${y}H${right}`} />
        <text x={left - 4} y={y + 4} textAnchor="end">
          {value}
          {unit}
        </text>
      </g>
    );
  });
}

interface DayLinesProps {
  plot: Plot;
  daysMs: readonly number[];
  /** Without it the lines have no names. */
  nameOf?: (dayMs: number) => string;
  /** Where the names stand; below the plot, unless told otherwise. */
  nameY?: number;
}

/** Lines up the plot where days begin. */
export function DayLines({ plot, daysMs, nameOf, nameY }: DayLinesProps) {
  const { top, bottom } = edgesOf(plot);
  return daysMs.map((dayMs) => {
    const x = plot.x(dayMs);
    return (
      <g key={dayMs}>
        <path className={styles.grid} d={`M${x} ${top}V${bottom}`} />
        {nameOf && (
          <text x={x + 2} y={nameY ?? bottom + 14}>
            {nameOf(dayMs)}
          </text>
        )}
      </g>
    );
  });
}

export interface Limit {
  value: number;
  signal: 'warn' | 'danger';
}

/** The sailor's own limits, as far as they lie in the plot. Their values stand at its right edge. */
export function LimitLines({ plot, limits }: { plot: Plot; limits: readonly Limit[] }) {
  const { left, right } = edgesOf(plot);
  const [least = 0, most = 0] = plot.y.domain();
  return limits
    .filter(({ value }) => value > least && value <= most)
    .map(({ value, signal }) => {
      const y = plot.y(value);
      return (
        <g key={signal} style={{ '--limit': `var(--${signal})` } as CSSProperties}>
          <path className={styles.limit} d={`M${left} ${y}H${right}`} />
          <text className={styles.limitName} x={right + 4} y={y + 4}>
            {value}
          </text>
        </g>
      );
    });
}

/** The moment that matters: the one shown, or when the boat gets there. */
export function MomentLine({ plot, timeMs }: { plot: Plot; timeMs: number }) {
  const { top, bottom } = edgesOf(plot);
  return <path className={styles.moment} d={`M${plot.x(timeMs)} ${top}V${bottom}`} />;
}

/** Names a line below the chart; one without a class is a `MomentLine`. */
export const LineKey = ({ className = styles.moment, name }: { className?: string; name: string }) => (
  <span>
    <svg className={styles.chart} width={20} height={8} aria-hidden>
      <path className={className} d="M0 4H20" />
    </svg>
    {name}
  </span>
);
