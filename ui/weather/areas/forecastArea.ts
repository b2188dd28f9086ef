import { type Box, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import type { Told } from '../../core/i18n/texts';
import { LONGEST_GAP_MS } from '../../core/net/bridgeShortGaps';
import type { PointSeries } from '../../core/net/manyPoints';
import { completeSeries, emptySeries } from '../passage/lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from '../passage/weatherGrid';
import type { AreaPlan } from './planArea';

/** What the weather service calls the fields. */
export const AIR_SERIES = {
  windSpeed: 'windspeed_10m',
  windDirection: 'winddirection_10m',
  windGust: 'windgusts_10m',
  pressure: 'pressure_msl',
  cloudCover: 'cloudcover',
  rain: 'precipitation',
} as const satisfies Partial<Record<WeatherField, string>>;

export const SEA_SERIES = {
  waveHeight: 'wave_height',
  waveDirection: 'wave_direction',
  wavePeriod: 'wave_period',
  peakPeriod: 'wave_peak_period',
  windWaveHeight: 'wind_wave_height',
  windWaveDirection: 'wind_wave_direction',
  windWavePeriod: 'wind_wave_period',
  swellHeight: 'swell_wave_height',
  swellDirection: 'swell_wave_direction',
  swellPeriod: 'swell_wave_period',
  currentVelocity: 'ocean_current_velocity',
  currentDirection: 'ocean_current_direction',
} as const satisfies Partial<Record<WeatherField, string>>;

/** The public forecast of an area, hour by hour. */
export interface ForecastArea {
  /** As it was asked for; the grid reaches a little farther. */
  box: Box;
  grid: WeatherGrid;
  /** The nodes that the service was asked for: what the others have is the weather off the coast. */
  atSea: readonly number[];
  /** When the service gave the oldest part of it. */
  fetchedAt: number;
  /** Why it has no sea: the marine service's own words. */
  seaProblem: Told | null;
  /** Fetched for a passage without a network: it doesn't make room for others. */
  isForLater?: boolean;
}

/** The hours of one field at one place: every so many of a list. */
interface Column {
  values: ArrayLike<number | null>;
  first: number;
  stride: number;
}

/** Where hours of these are missing, whoever judges says so. */
const JUDGED = ['windSpeed', 'windDirection', 'windGust', 'pressure', 'waveHeight'] as const;

/** Where the forecast of a place is to be had. */
export type ColumnOf = (field: WeatherField) => Column | null;

const hoursBetween = (fromMs: number, toMs: number) => Math.round((toMs - fromMs) / HOUR_MS);

/** Out of the service's answers for a point. */
export function columnsOfAnswers(air: PointSeries, sea: PointSeries | undefined, startMs: number): ColumnOf {
  const names: Partial<Record<WeatherField, string>> = { ...AIR_SERIES, ...SEA_SERIES };
  return (field) => {
    const answer = field in AIR_SERIES ? air : sea;
    const values = answer?.values[names[field] ?? ''];
    return answer && values
      ? { values, first: hoursBetween(answer.times[0] ?? startMs, startMs), stride: 1 }
      : null;
  };
}

/** Out of an area that was fetched before; null where it has no node at the place. */
export function columnsOfArea(
  { grid, atSea }: ForecastArea,
  { lat, lng }: LatLng,
  startMs: number,
): ColumnOf | null {
  const { bounds, latStep, lngStep, rows, columns, times, series } = grid;
  const row = (lat - bounds.south) / latStep;
  const column = (unwrapLongitude(lng, (bounds.west + bounds.east) / 2) - bounds.west) / lngStep;
  const [r, c] = [Math.round(row), Math.round(column)];
  const node = r * columns + c;
  const isThere = Math.abs(row - r) < 1e-6 && Math.abs(column - c) < 1e-6 && c >= 0 && c < columns;
  if (!isThere || !atSea.includes(node)) return null;
  const nodes = rows * columns;
  const first = hoursBetween(times[0] ?? startMs, startMs) * nodes + node;
  return (field) => {
    const values = series[field];
    return values ? { values, first, stride: nodes } : null;
  };
}

/** The last time for which any node asked for has a value; minus infinity without one. */
function knownUntil(
  { times, series }: Pick<WeatherGridSummary, 'times' | 'series'>,
  field: WeatherField,
): number {
  const data = series[field];
  const last = data?.findLastIndex((value) => !Number.isNaN(value)) ?? -1;
  return last < 0
    ? Number.NEGATIVE_INFINITY
    : (times[Math.floor((last * times.length) / (data?.length ?? 1))] ?? 0);
}

const FIELDS = Object.keys({ ...AIR_SERIES, ...SEA_SERIES }) as WeatherField[];

/** Lays the columns of the places at sea into one grid. */
export async function gridOfColumns(
  { lattice, atSea }: AreaPlan,
  columns: readonly ColumnOf[],
  startMs: number,
  hours: number,
): Promise<WeatherGrid> {
  const nodes = lattice.rows * lattice.columns;
  const times = Float64Array.from({ length: hours }, (_, hour) => startMs + hour * HOUR_MS);
  const series: WeatherGridSummary['series'] = {};
  const breathe = breather();
  for (const field of FIELDS) {
    await breathe();
    const data = emptySeries(hours * nodes);
    let isKnown = false;
    for (const [i, node] of atSea.entries()) {
      const column = columns[i]?.(field);
      if (!column) continue;
      const { values, first, stride } = column;
      for (let hour = 0; hour < hours; hour++) {
        const value = values[first + hour * stride];
        if (value == null || Number.isNaN(value)) continue;
        data[hour * nodes + node] = value;
        isKnown = true;
      }
    }
    if (isKnown) series[field] = data;
  }
  const bridged = await completeSeries(lattice, times, series, LONGEST_GAP_MS);
  return weatherGridFromSummary({
    ...lattice,
    times,
    series,
    timeRange: { startMs, endMs: knownUntil({ times, series }, 'windSpeed') },
    seaEndMs: knownUntil({ times, series }, 'waveHeight'),
    ...(JUDGED.some((field) => bridged.has(field)) && { isBridged: true }),
  });
}

/** Forecasts that came so close together are of the same run, or of the next one. */
export const AS_NEW_MS = 6 * HOUR_MS;

/** Of the new ones the finest first, then the older ones. */
export function bestFirst(areas: readonly ForecastArea[]): ForecastArea[] {
  const newestMs = Math.max(...areas.map(({ fetchedAt }) => fetchedAt));
  const isNew = ({ fetchedAt }: ForecastArea) => fetchedAt > newestMs - AS_NEW_MS;
  return [
    ...areas.filter(isNew).sort((a, b) => a.grid.latStep - b.grid.latStep),
    ...areas.filter((area) => !isNew(area)).sort((a, b) => b.fetchedAt - a.fetchedAt),
  ];
}
