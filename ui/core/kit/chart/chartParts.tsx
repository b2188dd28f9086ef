import type { CSSProperties } from 'react';
import { formatNumber, formatWithUnit } from '../../i18n/format';
import styles from './chart.module.css';
import { edgesOf, type Plot } from './plot';

// Parts of diagrams over time, such as a meteogram.

/** Horizontal grid lines, with their values at the plot's left edge. */
export function ValueLines(props: { plot: Plot; values: readonly number[]; unit?: string }) {
  const { plot, values, unit } = props;
  const { left, right } = edgesOf(plot);
  return values.map((value) => {
    const y = plot.y(value);
    return (
      <g key={value}>
        <path className={styles.grid} d={`M${left} ${y}H${right}`} />
        <text x={left - 4} y={y + 4} textAnchor="end">
          {unit ? formatWithUnit(value, unit) : formatNumber(value)}
        </text>
      </g>
    );
  });
}

interface DayLinesProps {
  plot: Plot;
  daysMs: readonly number[];
  /** Labels a line; without it the lines have no labels. */
  nameOf?: (dayMs: number) => string;
  /** Vertical position of the labels; by default below the plot. */
  nameY?: number;
}

/** Vertical grid lines where days begin. */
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

/**
 * The user's limits as horizontal lines, with their values at the plot's right edge. Those outside the plot are left
 * out.
 */
export function LimitLines({ plot, limits }: { plot: Plot; limits: readonly Limit[] }) {
  const { left, right } = edgesOf(plot);
  const [lowest = 0, highest = 0] = plot.y.domain();
  return limits
    .filter(({ value }) => value > lowest && value <= highest)
    .map(({ value, signal }) => {
      const y = plot.y(value);
      return (
        <g key={signal} style={{ '--limit': `var(--${signal})` } as CSSProperties}>
          <path className={styles.limit} d={`M${left} ${y}H${right}`} />
          <text className={styles.limitName} x={right + 4} y={y + 4}>
            {formatNumber(value)}
          </text>
        </g>
      );
    });
}

/** A vertical line at one moment, such as the time shown on the nautical chart or the boat's arrival. */
export function MomentLine({ plot, timeMs }: { plot: Plot; timeMs: number }) {
  const { top, bottom } = edgesOf(plot);
  return <path className={styles.moment} d={`M${plot.x(timeMs)} ${top}V${bottom}`} />;
}

/** An entry of the key below a plot: a piece of the line with its name. By default it describes a `MomentLine`. */
export const LineKey = ({ className = styles.moment, name }: { className?: string; name: string }) => (
  <span>
    <svg className={styles.chart} width={20} height={8} aria-hidden>
      <path className={className} d="M0 4H20" />
    </svg>
    {name}
  </span>
);
