import { scaleLinear } from 'd3-scale';
import { linePath, type Plot } from '../../core/kit/chart/plot';
import type { WeatherHour } from '../../weather/at/weatherAt';

export const WAVE_CHART_HEIGHT = 140;
const MARGIN = { left: 28, right: 28, top: 8, bottom: 4 };
/** Minimum height at the top of the scale, so that a calm sea doesn't look like a storm. */
const MIN_TOP_M = 3;

/** Scales and line paths of the chart of wave heights. The lines have gaps where values are unknown. */
export function waveChart(hours: readonly WeatherHour[], width: number) {
  const highestM = Math.max(MIN_TOP_M, ...hours.flatMap(({ sea }) => sea?.value.height ?? []));
  const times = [hours[0]?.timeMs ?? 0, hours.at(-1)?.timeMs ?? 0];
  const plot: Plot = {
    x: scaleLinear(times, [MARGIN.left, Math.max(MARGIN.left, width - MARGIN.right)]),
    y: scaleLinear([0, highestM], [WAVE_CHART_HEIGHT - MARGIN.bottom, MARGIN.top]),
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
