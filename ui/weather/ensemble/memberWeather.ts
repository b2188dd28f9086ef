import { emptySeries, nodesOf } from '../passage/lattice';
import {
  GALE_KN,
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from '../passage/weatherGrid';
import type { MemberWinds } from './memberWinds';

/**
 * Response of an ensemble member's waves to its wind: if the wind is 20 % above the mean of all members, the waves
 * are 12 % higher.
 */
const WAVE_RESPONSE = 0.6;
/** Limits for the ratio of a member's wind to the mean of all members. */
const WIND_RATIO_LIMITS = { min: 0.3, max: 2 };

/** Returns a function that resamples a field of `base` to the members' lattice and hours, at the nearest node. */
function resampler(base: WeatherGrid, { lattice, times }: MemberWinds) {
  const { bounds, latStep, lngStep, rows, columns } = base;
  const nearest = (position: number, count: number) => Math.min(count - 1, Math.max(0, Math.round(position)));
  const sourceNodes = nodesOf(lattice).map(({ lat, lng }) => {
    const row = nearest((lat - bounds.south) / latStep, rows);
    return row * columns + nearest((lng - bounds.west) / lngStep, columns);
  });
  const endMs = base.times.at(-1) ?? 0;
  const sourceHours = Array.from(times, (timeMs) =>
    timeMs > endMs ? -1 : base.times.findLastIndex((sourceMs) => sourceMs <= timeMs),
  );
  return (field: WeatherField): Float32Array | null => {
    const source = base.series[field];
    if (!source) return null;
    const data = emptySeries(times.length * sourceNodes.length);
    for (const [hour, sourceHour] of sourceHours.entries()) {
      if (sourceHour < 0) continue;
      for (const [node, sourceNode] of sourceNodes.entries())
        data[hour * sourceNodes.length + node] = source[sourceHour * rows * columns + sourceNode] as number;
    }
    return data;
  };
}

/** Fields of the sea that are used unchanged for all members. */
const SEA_FIELDS: readonly WeatherField[] = [
  'waveDirection',
  'wavePeriod',
  'peakPeriod',
  'windWaveDirection',
  'windWavePeriod',
  'swellHeight',
  'swellDirection',
  'swellPeriod',
  'currentVelocity',
  'currentDirection',
];

/** The gales of a grid, without the weather around them. */
function galesIn({ part, ...grid }: WeatherGridSummary): WeatherGridSummary {
  const { windSpeed, windDirection, windGust } = grid.series;
  const series = {
    ...(windSpeed && { windSpeed: windSpeed.map((knots) => (knots >= GALE_KN ? knots : Number.NaN)) }),
    ...(windDirection && { windDirection }),
    ...(windGust && { windGust }),
  };
  return { ...grid, series, ...(part && { part: galesIn(part) }) };
}

/**
 * Returns a function that builds the weather grid of a member: its own wind, with the waves and gusts of `base` scaled
 * accordingly. Null for an unknown member. No member knows the gales of the sailor's `files`, so they blow in all of them.
 */
export function memberWeather(
  winds: MemberWinds,
  base: WeatherGrid,
  files?: WeatherGridSummary,
): (member: number) => WeatherGrid | null {
  const { lattice, times, members } = winds;
  const resample = resampler(base, winds);
  const seriesOf = (fields: readonly WeatherField[]) =>
    fields.flatMap((field) => {
      const data = resample(field);
      return data ? [[field, data] as const] : [];
    });
  const unscaledSea = Object.fromEntries(seriesOf(SEA_FIELDS));
  const waveHeights = seriesOf(['waveHeight', 'windWaveHeight']);
  const gustRatios = gustRatiosOf(resample('windSpeed'), resample('windGust'));
  const meanSpeeds = meanSpeedsOf(members);
  const startMs = times[0] ?? 0;
  const gales = files && galesIn(files);
  return (member) => {
    const wind = members[member];
    if (!wind) return null;
    const { speed, direction } = wind;
    /** Factor for the wave heights of a node and hour. In a calm the waves aren't scaled. */
    const waveScale = (i: number) => {
      const mean = meanSpeeds[i] as number;
      const ratio = mean < 1 ? 1 : (speed[i] as number) / mean;
      return (
        1 + (Math.min(WIND_RATIO_LIMITS.max, Math.max(WIND_RATIO_LIMITS.min, ratio)) - 1) * WAVE_RESPONSE
      );
    };
    const scaledWaves = waveHeights.map(([field, data]) => [
      field,
      data.map((height, i) => height * waveScale(i)),
    ]);
    return weatherGridFromSummary({
      ...lattice,
      times,
      series: {
        ...unscaledSea,
        ...Object.fromEntries(scaledWaves),
        windSpeed: speed,
        windDirection: direction,
        ...(gustRatios && { windGust: speed.map((kn, i) => kn * (gustRatios[i] as number)) }),
      },
      timeRange: { startMs, endMs: times[lastHour(speed, times.length)] ?? times.at(-1) ?? 0 },
      ...(gales && { part: gales }),
    });
  };
}

/** Gusts as a multiple of the wind, at least 1; null if one of them is unknown. */
function gustRatiosOf(speeds: Float32Array | null, gusts: Float32Array | null): Float32Array | null {
  if (!speeds || !gusts) return null;
  return gusts.map((gust, i) => Math.max(1, gust / Math.max(1, speeds[i] as number)));
}

/** The mean wind speed of all members, for each node and hour. */
function meanSpeedsOf(members: MemberWinds['members']): Float32Array {
  const means = new Float32Array(members[0]?.speed.length ?? 0);
  for (const i of means.keys()) {
    let sum = 0;
    let count = 0;
    for (const { speed } of members) {
      const kn = speed[i] as number;
      if (Number.isNaN(kn)) continue;
      sum += kn;
      count++;
    }
    means[i] = sum / count;
  }
  return means;
}

/** Index of the last hour with a value at any node. */
function lastHour(data: Float32Array, hours: number): number {
  const last = data.findLastIndex((value) => !Number.isNaN(value));
  return Math.floor((last * hours) / data.length);
}
