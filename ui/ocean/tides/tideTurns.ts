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
