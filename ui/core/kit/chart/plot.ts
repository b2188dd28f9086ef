import type { ScaleLinear } from 'd3-scale';
import { area, line } from 'd3-shape';
import { DAY_MS } from '../../../../common/utcTime';

/** From a value to its place in the drawing, and back with `invert`. */
export type Scale = ScaleLinear<number, number>;

/** Scales of a drawing. Their ranges are the edges of the plot: values rise from `bottom` to `top`. */
export interface Plot {
  x: Scale;
  y: Scale;
}

export function edgesOf({ x, y }: Plot) {
  const [left = 0, right = 0] = x.range();
  const [bottom = 0, top = 0] = y.range();
  return { left, right, top, bottom };
}

/** A place in the drawing, where its value is known. */
export type Point = readonly [x: number, y: number | null | undefined];

const xOf = ([x]: Point) => x;
const yOf = ([, y]: Point) => y ?? 0;
const isKnown = ([, y]: Point) => y != null;

/** An SVG path that breaks off where a value is missing. */
export const linePath = (points: readonly Point[]): string =>
  line<Point>().digits(1).defined(isKnown).x(xOf).y(yOf)(points) ?? '';

/** The area between that line and a floor. */
export const areaPath = (points: readonly Point[], floor: number): string =>
  area<Point>().digits(1).defined(isKnown).x(xOf).y0(floor).y1(yOf)(points) ?? '';

/** A place across the drawing with a lowest and a highest value. */
export type Span = readonly [x: number, low: number, high: number];

/** The area between two lines; null where the values are missing. */
export const bandPath = (spans: readonly (Span | null)[]): string =>
  area<Span | null>()
    .digits(1)
    .defined((span) => span !== null)
    .x((span) => span?.[0] ?? 0)
    .y0((span) => span?.[1] ?? 0)
    .y1((span) => span?.[2] ?? 0)(spans) ?? '';

/** Midnights, UTC, within a time. */
export function midnightsWithin([fromMs = 0, toMs = 0]: readonly number[]): number[] {
  const first = Math.ceil(fromMs / DAY_MS) * DAY_MS;
  return Array.from(
    { length: Math.max(0, Math.floor((toMs - first) / DAY_MS) + 1) },
    (_, i) => first + i * DAY_MS,
  );
}

/** Multiples of a step from one value to another. */
export function multiplesWithin([from = 0, to = 0]: readonly number[], step: number): number[] {
  const first = Math.ceil(from / step) * step;
  return Array.from({ length: Math.max(0, Math.floor((to - first) / step) + 1) }, (_, i) => first + i * step);
}

/** The index of the nearest of some places; -1 without any. */
export function nearestIndex(places: readonly number[], sought: number): number {
  const distances = places.map((place) => Math.abs(place - sought));
  return distances.indexOf(Math.min(...distances));
}
