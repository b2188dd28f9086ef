import { type Box, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Message } from '../../core/i18n/texts';
import { LONGEST_GAP_MS } from '../../core/net/bridgeShortGaps';
import { completeSeries } from '../passage/lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from '../passage/weatherGrid';
import { type ColumnOf, hoursBetween, seriesOfColumns } from './hourlyColumns';
import type { AreaPlan } from './planArea';

/** The weather service's names of the fields in a `WeatherGrid`. */
export const AIR_SERIES = {
  windSpeed: 'windspeed_10m',
  windDirection: 'winddirection_10m',
  windGust: 'windgusts_10m',
  pressure: 'pressure_msl',
  cloudCover: 'cloudcover',
  rain: 'precipitation',
} as const satisfies Partial<Record<WeatherField, string>>;

/** The marine service's names of the fields in a `WeatherGrid`. */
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
  /** The area requested. The grid reaches a little farther. */
  box: Box;
  grid: WeatherGrid;
  /** Nodes that were fetched. The others lie on land and hold values copied from off the coast. */
  atSea: readonly number[];
  /** Epoch milliseconds at which its oldest part was fetched. */
  fetchedAt: number;
  /** The reason why waves and currents are missing; null if they aren't. */
  seaProblem: Message | null;
  /** Prepared for a passage without a network: never evicted before its forecast has ended. */
  isForLater?: boolean;
}

/** Fields that routing and warnings depend on. If gaps in one of them were interpolated, the grid gets `isBridged`. */
const JUDGED = ['windSpeed', 'windDirection', 'windGust', 'pressure', 'waveHeight'] as const;

/** Looks up the hourly values of a place in an area that was fetched earlier. Null if the area has no node there. */
export function columnsOfArea(
  { grid, atSea }: ForecastArea,
  { lat, lng }: LatLng,
  startMs: number,
): ColumnOf | null {
  const { bounds, latStep, lngStep, rows, columns, times, series } = grid;
  const exactRow = (lat - bounds.south) / latStep;
  const exactColumn = (unwrapLongitude(lng, (bounds.west + bounds.east) / 2) - bounds.west) / lngStep;
  const row = Math.round(exactRow);
  const column = Math.round(exactColumn);
  const isOnNode = Math.abs(exactRow - row) < 1e-6 && Math.abs(exactColumn - column) < 1e-6;
  const node = row * columns + column;
  if (!isOnNode || column < 0 || column >= columns || !atSea.includes(node)) return null;
  const nodes = rows * columns;
  const first = hoursBetween(times[0] ?? startMs, startMs) * nodes + node;
  return (field) => {
    const values = series[field];
    return values ? { values, first, stride: nodes } : null;
  };
}

/** The last time with a value at any node; minus infinity without one. */
export function lastValueMs(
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

/** Builds an area's grid from one `ColumnOf` for each node of `atSea`. */
export async function gridOfColumns(
  { lattice, atSea }: AreaPlan,
  columns: readonly ColumnOf[],
  startMs: number,
  hours: number,
): Promise<WeatherGrid> {
  const times = Float64Array.from({ length: hours }, (_, hour) => startMs + hour * HOUR_MS);
  const columnsAtSea = atSea.flatMap((node, i) => {
    const columnOf = columns[i];
    return columnOf ? [{ node, columnOf }] : [];
  });
  const series = await seriesOfColumns(columnsAtSea, FIELDS, lattice.rows * lattice.columns, hours);
  const bridged = await completeSeries(lattice, times, series, LONGEST_GAP_MS);
  return weatherGridFromSummary({
    ...lattice,
    times,
    series,
    timeRange: { startMs, endMs: lastValueMs({ times, series }, 'windSpeed') },
    seaEndMs: lastValueMs({ times, series }, 'waveHeight'),
    ...(JUDGED.some((field) => bridged.has(field)) && { isBridged: true }),
  });
}
