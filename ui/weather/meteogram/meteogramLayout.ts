import type { WeatherHour } from '../at/weatherAt';

/** Six days. */
export const METEOGRAM_HOURS = 144;

/** Left and right of the plot. */
const MARGIN = 44;
const GAP = 18;
const FULL_WIDTH = 720;

export interface Band {
  top: number;
  height: number;
}

/** Where everything stands in the drawing, and what its axes run from and to. */
export interface MeteogramLayout {
  width: number;
  height: number;
  wind: Band;
  direction: Band;
  pressure: Band;
  /** Knots, from 0. */
  maxWind: number;
  minPressure: number;
  maxPressure: number;
  /** Millimetres, from 0. */
  maxRain: number;
  x(hour: WeatherHour): number;
  windY(knots: number): number;
  pressureY(hPa: number): number;
  /** The hour nearest to a place across the drawing. */
  hourAt(x: number): number;
}

export function meteogramLayout(hours: readonly WeatherHour[], width = FULL_WIDTH): MeteogramLayout {
  const wind = { top: 20, height: 150 };
  const direction = { top: wind.top + wind.height + GAP, height: 26 };
  const pressure = { top: direction.top + direction.height + GAP, height: 104 };
  const maxWind =
    1.1 * Math.max(20, ...hours.map(({ wind }) => Math.max(wind?.value.speed ?? 0, wind?.value.gust ?? 0)));
  const pressures = hours.flatMap(({ pressure: known }) => known?.value ?? []);
  const [minPressure, maxPressure] =
    pressures.length > 0 ? [Math.min(...pressures) - 2, Math.max(...pressures) + 2] : [1000, 1025];

  const times = hours.map(({ timeMs }) => timeMs);
  const start = times[0] ?? 0;
  const span = Math.max(1, (times.at(-1) ?? 0) - start);
  const plot = width - 2 * MARGIN;
  return {
    width,
    height: pressure.top + pressure.height + 24,
    wind,
    direction,
    pressure,
    maxWind,
    minPressure,
    maxPressure,
    maxRain: Math.max(1, ...hours.map(({ rain }) => rain?.value ?? 0)),
    x: ({ timeMs }) => MARGIN + ((timeMs - start) / span) * plot,
    windY: (knots) => wind.top + wind.height * (1 - knots / maxWind),
    pressureY: (hPa) =>
      pressure.top + pressure.height * (1 - (hPa - minPressure) / (maxPressure - minPressure)),
    hourAt(x) {
      const sought = start + ((x - MARGIN) / plot) * span;
      const distances = times.map((time) => Math.abs(time - sought));
      return distances.indexOf(Math.min(...distances));
    },
  };
}

type Place = readonly [x: number, y: number | null];

/** A line through the known values: it breaks where one is missing. With a floor, the area between the two. */
export function linePath(points: readonly Place[], floor?: number): string {
  const lines: Place[][] = [[]];
  for (const point of points) {
    if (point[1] === null) lines.push([]);
    else lines.at(-1)?.push(point);
  }
  return lines
    .filter((line) => line.length > 0)
    .map((line) => {
      const path = `M${line.map(([x, y]) => `${x.toFixed(1)} ${y?.toFixed(1)}`).join('L')}`;
      return floor === undefined ? path : `${path}V${floor}H${line[0]?.[0].toFixed(1)}Z`;
    })
    .join('');
}
