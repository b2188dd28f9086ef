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

/** Between two heights; null outside of the series. */
export function tideHeightAt(heights: readonly TideHeight[], timeMs: number): number | null {
  const next = heights.findIndex((height) => height.timeMs >= timeMs);
  const [before, after] = [heights[next - 1], heights[next]];
  if (!after) return null;
  if (!before) return after.timeMs === timeMs ? after.heightM : null;
  const part = (timeMs - before.timeMs) / (after.timeMs - before.timeMs);
  return before.heightM + part * (after.heightM - before.heightM);
}

/** The moments at which the tide passes a height, rising or falling. */
export function tideCrossings(heights: readonly TideHeight[], heightM: number) {
  return heights.flatMap((after, i) => {
    const before = heights[i - 1];
    if (!before || before.heightM < heightM === after.heightM < heightM) return [];
    const part = (heightM - before.heightM) / (after.heightM - before.heightM);
    return [
      { timeMs: before.timeMs + part * (after.timeMs - before.timeMs), rises: before.heightM < heightM },
    ];
  });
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
  const [first, last] = [heights[0], heights.at(-1)];
  if (!first || !last) return [];
  const crossings = tideCrossings(heights, levelM);
  const timesOf = (rising: boolean) =>
    crossings.flatMap(({ rises, timeMs }) => (rises === rising ? timeMs : []));
  const [rises, falls] = [timesOf(true), timesOf(false)];
  const starts = first.heightM >= levelM ? [null, ...rises] : rises;
  return starts.map((fromMs, i) => {
    const toMs = falls[i] ?? null;
    const isOpen = fromMs === null ? (toMs === null ? 'both' : 'before') : toMs === null ? 'after' : null;
    return { fromMs: fromMs ?? first.timeMs, toMs: toMs ?? last.timeMs, isOpen };
  });
}

/** What heights can count from where a chart's depths do. */
const CHART_DATUMS = ['CD', 'LAT', 'MLLW', 'NLLW', 'LLWLT', 'MLWS', 'TLT'];
export const isChartDatum = (datum: string | undefined) =>
  datum !== undefined && CHART_DATUMS.includes(datum);
