/** The height of tide at one time. */
export interface TideHeight {
  timeMs: number;
  heightM: number;
}

/** A high or low water. */
export interface TideTurn extends TideHeight {
  isHigh: boolean;
}

/** The vertex of a parabola through three evenly spaced heights, in steps from the middle one. */
const turnBetween = (before: number, middle: number, after: number) =>
  (before - after) / (2 * (before - 2 * middle + after));

/**
 * The high and low waters in an evenly spaced series. Heights are rounded, so several equal ones can form a plateau: its middle
 * is the turn.
 */
export function tideTurns(heights: readonly TideHeight[]): TideTurn[] {
  const turns: TideTurn[] = [];
  let plateauStart = 0; // index of the first of the equal heights up to `i`
  for (let i = 0; i < heights.length - 1; i++) {
    const from = heights[plateauStart] as TideHeight;
    const current = heights[i] as TideHeight;
    const after = heights[i + 1] as TideHeight;
    if (after.heightM === current.heightM) continue;
    const before = heights[plateauStart - 1];
    const isHigh = current.heightM > after.heightM;
    if (before && before.heightM !== current.heightM && before.heightM < current.heightM === isHigh) {
      const stepMs = after.timeMs - current.timeMs;
      const offset = plateauStart === i ? turnBetween(before.heightM, current.heightM, after.heightM) : 0;
      turns.push({
        timeMs: (from.timeMs + current.timeMs) / 2 + offset * stepMs,
        heightM: current.heightM,
        isHigh,
      });
    }
    plateauStart = i + 1;
  }
  return turns;
}

/** The interpolated height at a time; null outside the series. */
export function tideHeightAt(heights: readonly TideHeight[], timeMs: number): number | null {
  const next = heights.findIndex((height) => height.timeMs >= timeMs);
  const before = heights[next - 1];
  const after = heights[next];
  if (!after) return null;
  if (!before) return after.timeMs === timeMs ? after.heightM : null;
  const part = (timeMs - before.timeMs) / (after.timeMs - before.timeMs);
  return before.heightM + part * (after.heightM - before.heightM);
}

/** The times at which the tide passes a height, rising or falling. */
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

/** A period in which the tide is above a height. */
export interface TideWindow {
  fromMs: number;
  toMs: number;
  /** Which ends of the window are unknown, as the series begins or ends within it. */
  unknownEnds: 'before' | 'after' | 'both' | null;
}

/** The periods in which the tide is above a height. */
export function tideAbove(heights: readonly TideHeight[], levelM: number): TideWindow[] {
  const first = heights[0];
  const last = heights.at(-1);
  if (!first || !last) return [];
  const crossings = tideCrossings(heights, levelM);
  const timesOf = (rising: boolean) =>
    crossings.flatMap(({ rises, timeMs }) => (rises === rising ? timeMs : []));
  const rises = timesOf(true);
  const falls = timesOf(false);
  const starts = first.heightM >= levelM ? [null, ...rises] : rises;
  return starts.map((fromMs, i) => {
    const toMs = falls[i] ?? null;
    const unknownEnds =
      fromMs === null ? (toMs === null ? 'both' : 'before') : toMs === null ? 'after' : null;
    return { fromMs: fromMs ?? first.timeMs, toMs: toMs ?? last.timeMs, unknownEnds };
  });
}

/** Vertical datums that charts count their depths from. */
const CHART_DATUMS = ['CD', 'LAT', 'MLLW', 'NLLW', 'LLWLT', 'MLWS', 'TLT'];
export const isChartDatum = (datum: string | undefined) =>
  datum !== undefined && CHART_DATUMS.includes(datum);
