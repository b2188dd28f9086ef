import { DAY_MS } from '../../../common/utcTime';
import type { EnsembleField, EnsembleStatsRow } from './ensembleForecast';

/** Where the plot stands in the drawing. */
export const PLOT = { width: 520, height: 280, left: 52, right: 500, top: 26, bottom: 236 } as const;

const LABEL_EVERY = 40;

export interface EnsembleScale {
  x(index: number): number;
  y(value: number): number;
  /** The time nearest to a place across the drawing. */
  indexAt(x: number): number;
  /** The values that have a line and a label. */
  lines: number[];
  isInside(value: number): boolean;
  /** Where UTC days begin, unless a label would run into the one before. */
  days: { at: number; timeMs: number }[];
}

export function ensembleScale(
  times: readonly number[],
  rows: readonly (EnsembleStatsRow | null)[],
  field: EnsembleField,
  /** Drawn from side to side. */
  [begin, end]: readonly [number, number],
): EnsembleScale {
  const known = rows.filter((row) => row !== null);
  const [low, high] = [Math.min(...known.map(({ min }) => min)), Math.max(...known.map(({ max }) => max))];
  const pad = Math.max((high - low) * 0.1, 1);
  const [bottom, top] = [field === 'pressure' ? low - pad : Math.max(0, low - pad), high + pad];
  const span = top - bottom;
  const step = span > 40 ? 10 : span > 20 ? 5 : span > 10 ? 2 : 1;
  const first = Math.ceil(bottom / step) * step;
  const across = (PLOT.right - PLOT.left) / Math.max(1, end - begin);
  const place = (time: number) => PLOT.left + (time - begin) * across;
  const x = (index: number) => place(times[index] ?? begin);
  const days: EnsembleScale['days'] = [];
  for (let day = Math.ceil(begin / DAY_MS) * DAY_MS; day <= end; day += DAY_MS) {
    const at = place(day);
    if (at - (days.at(-1)?.at ?? 0) >= LABEL_EVERY) days.push({ at, timeMs: day });
  }
  return {
    x,
    y: (value) => PLOT.top + (PLOT.bottom - PLOT.top) * (1 - (value - bottom) / span),
    indexAt: (at) =>
      times.reduce((near, _, i) => (Math.abs(x(i) - at) < Math.abs(x(near) - at) ? i : near), 0),
    lines: Array.from({ length: Math.floor((top - first) / step) + 1 }, (_, i) => first + i * step),
    isInside: (value) => value > bottom && value < top,
    days,
  };
}

type Place = readonly [x: number, y: number];

/** For each stretch without a gap, its places in a row. */
export function stretches<T>(
  values: readonly (T | null)[],
  place: (value: T, index: number) => Place,
): Place[][] {
  const found: Place[][] = [[]];
  for (const [i, value] of values.entries()) {
    if (value === null) found.push([]);
    else found.at(-1)?.push(place(value, i));
  }
  return found.filter((stretch) => stretch.length > 0);
}

export const pathOf = (places: readonly Place[]) =>
  `M${places.map(([x, y]) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`;
