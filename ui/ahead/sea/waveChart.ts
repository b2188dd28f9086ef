import { DAY_MS } from '../../../common/utcTime';
import type { AlertThresholds } from '../../weather/alertThresholds';
import type { WeatherHour } from '../../weather/at/weatherAt';

export const WAVE_CHART_HEIGHT = 140;
const [LEFT, RIGHT, TOP, BOTTOM] = [28, 28, 8, 4];
/** A calm sea isn't drawn as high as a storm. */
const LEAST_TOP_M = 3;

type Part = 'height' | 'windWaveHeight' | 'swellHeight';

/** The course of the waves at a place, in pixels; a line breaks off where nothing is known. */
export function waveChart(hours: readonly WeatherHour[], limits: AlertThresholds, width: number) {
  const [left, right, bottom] = [LEFT, Math.max(LEFT, width - RIGHT), WAVE_CHART_HEIGHT - BOTTOM];
  const [first, last] = [hours[0]?.timeMs ?? 0, hours.at(-1)?.timeMs ?? 0];
  const highestM = Math.max(LEAST_TOP_M, ...hours.flatMap(({ sea }) => sea?.value.height ?? []));
  const x = (timeMs: number) => left + ((timeMs - first) / (last - first || 1)) * (right - left);
  const y = (heightM: number) => bottom - (heightM / highestM) * (bottom - TOP);
  const line = (part: Part) => {
    const heights = hours.map(({ sea }) => sea?.value[part]);
    return hours
      .map(({ timeMs }, i) => {
        const height = heights[i];
        if (height === undefined) return '';
        return `${heights[i - 1] === undefined ? 'M' : 'L'}${x(timeMs).toFixed(1)} ${y(height).toFixed(1)}`;
      })
      .join('');
  };
  const stepM = highestM > 6 ? 2 : 1;
  const midnights = hours.filter(({ timeMs }) => timeMs % DAY_MS === 0 && timeMs > first);
  return {
    ...{ left, right, top: TOP, bottom, x },
    lines: { total: line('height'), windWaves: line('windWaveHeight'), swell: line('swellHeight') },
    scale: Array.from({ length: Math.floor(highestM / stepM) + 1 }, (_, i) => ({
      y: y(i * stepM),
      text: String(i * stepM),
    })),
    days: midnights.map(({ timeMs }) => x(timeMs)),
    limits: (
      [
        [limits.waveHeightWarn, 'warn'],
        [limits.waveHeightDanger, 'danger'],
      ] as const
    )
      .filter(([heightM]) => heightM <= highestM)
      .map(([heightM, signal]) => ({ y: y(heightM), heightM, signal })),
  };
}
