import { scaleLinear } from 'd3-scale';
import { linePath, type Plot } from '../../core/kit/chart/plot';
import type { WeatherHour } from '../../weather/at/weatherAt';

export const WAVE_CHART_HEIGHT = 140;
const [LEFT, RIGHT, TOP, BOTTOM] = [28, 28, 8, 4];
/** A calm sea isn't drawn as high as a storm. */
const LEAST_TOP_M = 3;

/** The course of the waves at a place; a line breaks off where nothing is known. */
export function waveChart(hours: readonly WeatherHour[], width: number) {
  const highestM = Math.max(LEAST_TOP_M, ...hours.flatMap(({ sea }) => sea?.value.height ?? []));
  const times = [hours[0]?.timeMs ?? 0, hours.at(-1)?.timeMs ?? 0];
  const plot: Plot = {
    x: scaleLinear(times, [LEFT, Math.max(LEFT, width - RIGHT)]),
    y: scaleLinear([0, highestM], [WAVE_CHART_HEIGHT - BOTTOM, TOP]),
  };
  const line = (part: 'height' | 'windWaveHeight' | 'swellHeight') =>
    linePath(
      hours.map(({ timeMs, sea }) => {
        const heightM = sea?.value[part];
        return [plot.x(timeMs), heightM === undefined ? null : plot.y(heightM)];
      }),
    );
  const lines = { total: line('height'), windWaves: line('windWaveHeight'), swell: line('swellHeight') };
  return { plot, lines, stepM: highestM > 6 ? 2 : 1 };
}
