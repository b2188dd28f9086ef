export interface TideHeight {
  timeMs: number;
  /** Metres. */
  heightM: number;
}

export interface TideTurn extends TideHeight {
  isHigh: boolean;
}

/** Where a parabola through three even heights turns, in steps from the one in the middle. */
const turnBetween = (before: number, at: number, after: number) =>
  (before - after) / (2 * (before - 2 * at + after));

/** The high and low waters in an even series. Rounded heights can stand still around them. */
export function tideTurns(heights: readonly TideHeight[]): TideTurn[] {
  const turns: TideTurn[] = [];
  let first = 0; // of the equal heights up to `i`
  for (let i = 0; i < heights.length - 1; i++) {
    const [from, at, after] = [heights[first], heights[i], heights[i + 1]] as [
      TideHeight,
      TideHeight,
      TideHeight,
    ];
    if (after.heightM === at.heightM) continue;
    const before = heights[first - 1];
    const isHigh = at.heightM > after.heightM;
    if (before && before.heightM !== at.heightM && before.heightM < at.heightM === isHigh) {
      const stepMs = after.timeMs - at.timeMs;
      const off = first === i ? turnBetween(before.heightM, at.heightM, after.heightM) : 0;
      turns.push({ timeMs: (from.timeMs + at.timeMs) / 2 + off * stepMs, heightM: at.heightM, isHigh });
    }
    first = i + 1;
  }
  return turns;
}

/** A time in which the tide stands above a height. */
export interface TideWindow {
  fromMs: number;
  toMs: number;
  /** The series begins or ends within it: the water stood so high before, or still will after. */
  isOpen: 'before' | 'after' | 'both' | null;
}

/** When the tide stands above a height: from where the curve crosses it to where it does so again. */
export function tideAbove(heights: readonly TideHeight[], levelM: number): TideWindow[] {
  const windows: TideWindow[] = [];
  let open: Omit<TideWindow, 'toMs'> | null = null;
  for (const [i, at] of heights.entries()) {
    const before = heights[i - 1];
    const isAbove = at.heightM >= levelM;
    if (!before) {
      open = isAbove ? { fromMs: at.timeMs, isOpen: 'before' } : null;
      continue;
    }
    if (isAbove === before.heightM >= levelM) continue;
    const part = (levelM - before.heightM) / (at.heightM - before.heightM);
    const crossedMs = before.timeMs + part * (at.timeMs - before.timeMs);
    if (open) windows.push({ ...open, toMs: crossedMs });
    open = isAbove ? { fromMs: crossedMs, isOpen: null } : null;
  }
  const last = heights.at(-1);
  if (open && last) windows.push({ ...open, toMs: last.timeMs, isOpen: open.isOpen ? 'both' : 'after' });
  return windows;
}

/** What heights can count from where a chart's depths do. */
const CHART_DATUMS = ['CD', 'LAT', 'MLLW', 'NLLW', 'LLWLT', 'MLWS', 'TLT'];
export const isChartDatum = (datum: string | undefined) =>
  datum !== undefined && CHART_DATUMS.includes(datum);
