import { scaleLinear } from 'd3-scale';
import type { Plot } from '../../core/kit/chart/plot';
import type { WeatherHour } from '../at/weatherAt';

/** The meteogram, a diagram of the wind, pressure and rain at a place, shows six days. */
export const METEOGRAM_HOURS = 144;

/** Space left and right of the plots, in pixels. */
export const MARGIN = 44;
const FULL_WIDTH = 720;
/** Vertical position of the wind's plot. */
const WIND = { top: 20, bottom: 170 };
/** Vertical position of the arrows that show the wind's direction. */
const ARROWS_Y = 201;
/** Vertical position of the plot of pressure and rain. */
const PRESSURE = { top: 232, bottom: 336 };

/** Scales and positions of the diagram. */
export interface MeteogramLayout {
  width: number;
  height: number;
  /** Knots, from 0. */
  wind: Plot;
  arrowsY: number;
  /** Hectopascals. */
  pressure: Plot;
  /** Height of a bar for an amount of rain. */
  rainHeight(mm: number): number;
}

/** Computes the axes for the values of these hours. */
export function meteogramLayout(hours: readonly WeatherHour[], width = FULL_WIDTH): MeteogramLayout {
  const x = scaleLinear([hours[0]?.timeMs ?? 0, hours.at(-1)?.timeMs ?? 0], [MARGIN, width - MARGIN]);
  const strongestKn = Math.max(
    20,
    ...hours.flatMap(({ wind }) => [wind?.value.speed ?? 0, wind?.value.gust ?? 0]),
  );
  const pressures = hours.flatMap(({ pressure }) => pressure?.value ?? []);
  const pressureRange =
    pressures.length > 0 ? [Math.min(...pressures) - 2, Math.max(...pressures) + 2] : [1000, 1025];
  const maxRainMm = Math.max(1, ...hours.map(({ rain }) => rain?.value ?? 0));
  return {
    width,
    height: PRESSURE.bottom + 24,
    wind: { x, y: scaleLinear([0, 1.1 * strongestKn], [WIND.bottom, WIND.top]) },
    arrowsY: ARROWS_Y,
    pressure: { x, y: scaleLinear(pressureRange, [PRESSURE.bottom, PRESSURE.top]) },
    rainHeight: scaleLinear([0, maxRainMm], [0, 0.6 * (PRESSURE.bottom - PRESSURE.top)]),
  };
}
