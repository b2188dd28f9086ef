import type { ScaleLinear } from 'd3-scale';
import { area, line } from 'd3-shape';
import { DAY_MS } from '../../../../common/utcTime';

/** Converts a value to its position in the drawing; `invert` converts back. */
export type Scale = ScaleLinear<number, number>;

/** The scales of a drawing. Their ranges are the edges of the plot. */
export interface Plot {
  x: Scale;
  y: Scale;
}

export function edgesOf({ x, y }: Plot) {
  const [left = 0, right = 0] = x.range();
  const [bottom = 0, top = 0] = y.range();
  return { left, right, top, bottom };
}

/** A point of a curve in the drawing; without a y where the value is missing. */
export type Point = readonly [x: number, y: number | null | undefined];

const xOf = ([x]: Point) => x;
const yOf = ([, y]: Point) => y ?? 0;
const isKnown = ([, y]: Point) => y != null;

/** The SVG path of a curve, with gaps where values are missing. */
export const linePath = (points: readonly Point[]): string =>
  line<Point>().digits(1).defined(isKnown).x(xOf).y(yOf)(points) ?? '';

/** The SVG path of the area between a curve and the height `floor`. */
export const areaPath = (points: readonly Point[], floor: number): string =>
  area<Point>().digits(1).defined(isKnown).x(xOf).y0(floor).y1(yOf)(points) ?? '';

/** The lowest and highest y at one x. */
export type Span = readonly [x: number, low: number, high: number];

/** The SVG path of the area between two curves, with gaps at each null. */
export const bandPath = (spans: readonly (Span | null)[]): string =>
  area<Span | null>()
    .digits(1)
    .defined((span) => span !== null)
    .x((span) => span?.[0] ?? 0)
    .y0((span) => span?.[1] ?? 0)
    .y1((span) => span?.[2] ?? 0)(spans) ?? '';

/** All UTC midnights in a period, its ends included. */
export function midnightsWithin([fromMs = 0, toMs = 0]: readonly number[]): number[] {
  const first = Math.ceil(fromMs / DAY_MS) * DAY_MS;
  return Array.from(
    { length: Math.max(0, Math.floor((toMs - first) / DAY_MS) + 1) },
    (_, i) => first + i * DAY_MS,
  );
}

/** All multiples of `step` in a range, its ends included. */
export function multiplesWithin([from = 0, to = 0]: readonly number[], step: number): number[] {
  const first = Math.ceil(from / step) * step;
  return Array.from({ length: Math.max(0, Math.floor((to - first) / step) + 1) }, (_, i) => first + i * step);
}

/** The index of the position nearest to `x`; -1 for an empty list. */
export function nearestIndex(positions: readonly number[], x: number): number {
  const distances = positions.map((position) => Math.abs(position - x));
  return distances.indexOf(Math.min(...distances));
}
