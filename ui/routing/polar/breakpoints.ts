/** The unsigned angle between two directions, 0 to 180, such as the true wind angle between heading and wind. */
export function angleDiff(a: number, b: number): number {
  const turn = Math.abs(a - b);
  const difference = turn < 360 ? turn : turn % 360; // `%` is slow, and rarely needed
  return difference > 180 ? 360 - difference : difference;
}

/**
 * Place of a value on an axis of a lookup table: the indices of the axis values (breakpoints) below and above it, and
 * the fraction between them. For a value beyond an end of the axis, both are the index of that end.
 */
export interface Bracket {
  low: number;
  high: number;
  fraction: number;
}

/** Finds the breakpoints round a value. The axis must ascend. */
export function bracketIndex(axis: readonly number[], value: number): Bracket {
  const last = axis.length - 1;
  if (value >= (axis[last] ?? 0)) return { low: last, high: last, fraction: 0 };
  const high = axis.findIndex((breakpoint) => breakpoint >= value);
  if (high <= 0) return { low: 0, high: 0, fraction: 0 };
  const from = axis[high - 1] ?? 0;
  return { low: high - 1, high, fraction: (value - from) / ((axis[high] ?? 0) - from) };
}
