import { scaleLinear } from 'd3-scale';
import { midnightsWithin, type Plot } from '../../core/kit/chart/plot';
import type { EnsembleField, EnsembleStatsRow } from './ensembleForecast';

/** Size of the diagram in pixels. */
export const SIZE = { width: 520, height: 280 } as const;
/** Edges of the plot within the diagram. */
const LEFT = 52;
const RIGHT = 500;
const TOP = 26;
const BOTTOM = 236;

const MIN_LABEL_DISTANCE = 40;

/** The axes of an ensemble's diagram. */
export interface EnsembleScale {
  plot: Plot;
  /** Distance between two value lines. */
  step: number;
  /** The UTC midnights that get a label. Some are left out where labels would overlap. */
  daysMs: number[];
}

/** Computes the axes for the highest and lowest values of all members. */
export function ensembleScale(
  rows: readonly (EnsembleStatsRow | null)[],
  field: EnsembleField,
  /** Range of the time axis. */
  times: readonly [beginMs: number, endMs: number],
): EnsembleScale {
  const stats = rows.filter((row) => row !== null);
  const low = Math.min(...stats.map(({ min }) => min));
  const high = Math.max(...stats.map(({ max }) => max));
  const pad = Math.max((high - low) * 0.1, 1);
  const bottom = field === 'pressure' ? low - pad : Math.max(0, low - pad);
  const top = high + pad;
  const span = top - bottom;
  const plot = { x: scaleLinear(times, [LEFT, RIGHT]), y: scaleLinear([bottom, top], [BOTTOM, TOP]) };
  const daysMs: number[] = [];
  for (const dayMs of midnightsWithin(times)) {
    const before = daysMs.at(-1);
    if (before === undefined || plot.x(dayMs) - plot.x(before) >= MIN_LABEL_DISTANCE) daysMs.push(dayMs);
  }
  return { plot, step: span > 40 ? 10 : span > 20 ? 5 : span > 10 ? 2 : 1, daysMs };
}
