import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { fetchManyPoints, type ManyPointsProgress, type PointSeries } from '../../core/net/manyPoints';
import type { LandTest } from '../../geo/land/landTest';
import { completeSeries, emptySeries, type Lattice, latticeAround, nodesOf } from './lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from './weatherGrid';

/** What the services call the fields. */
const WIND_SERIES = {
  windSpeed: 'windspeed_10m',
  windDirection: 'winddirection_10m',
  windGust: 'windgusts_10m',
} as const satisfies Partial<Record<WeatherField, string>>;

/** Ten cost no more than one. */
const SEA_SERIES = {
  waveHeight: 'wave_height',
  waveDirection: 'wave_direction',
  wavePeriod: 'wave_period',
  windWaveHeight: 'wind_wave_height',
  windWaveDirection: 'wind_wave_direction',
  swellHeight: 'swell_wave_height',
  swellDirection: 'swell_wave_direction',
  swellPeriod: 'swell_wave_period',
  currentVelocity: 'ocean_current_velocity',
  currentDirection: 'ocean_current_direction',
} as const satisfies Partial<Record<WeatherField, string>>;

const MOST_UNITS = 500;
const UNITS_PER_POINT = 2;
const FORECAST_STEPS_DEG = [1, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10];
/** The service's forecast reaches so far, and its sea. */
const MOST_DAYS = 16;
const MOST_MARINE_DAYS = 8;
const FRESH_MS = HOUR_MS / 2;

export interface ForecastGridPlan {
  lattice: Lattice;
  /** The nodes that are asked for. */
  atSea: readonly number[];
}

/** Nodes a degree apart, or as close as the weather service's limits let them be; land is left out. */
export function planRoutingGrid(way: readonly LatLng[], isLand: LandTest): ForecastGridPlan {
  let plan: ForecastGridPlan | null = null;
  for (const stepDeg of FORECAST_STEPS_DEG) {
    const lattice = latticeAround(way, stepDeg);
    const atSea = nodesOf(lattice).flatMap(({ lat, lng }, node) => (isLand(lat, lng) ? [] : [node]));
    plan = { lattice, atSea };
    if (atSea.length * UNITS_PER_POINT <= MOST_UNITS) break;
  }
  return plan as ForecastGridPlan;
}

/** Writes the answers for some nodes into one field. */
function fillSeries(
  series: Float32Array,
  nodes: number,
  atSea: readonly number[],
  answers: readonly PointSeries[],
  variable: string,
  times: Float64Array,
) {
  for (const [i, node] of atSea.entries()) {
    const answer = answers[i];
    const values = answer?.values[variable] ?? [];
    const offset = Math.round(((times[0] ?? 0) - (answer?.times[0] ?? 0)) / HOUR_MS);
    for (let hour = 0; hour < times.length; hour++)
      series[hour * nodes + node] = values[hour + offset] ?? Number.NaN;
  }
}

/** The last hour for which any point has a value; minus infinity without one. */
function knownUntil(answers: readonly PointSeries[], variable: string): number {
  const ends = answers.map(({ times, values }) => {
    const last = values[variable]?.findLastIndex((value) => value !== null) ?? -1;
    return times[last] ?? Number.NEGATIVE_INFINITY;
  });
  return Math.max(...ends);
}

export interface ForecastGridAnswer {
  grid: WeatherGrid;
  /** Nodes at sea for which the service has no wind. */
  gaps: number;
  /** When the service gave it. Without a network it can be days old. */
  fetchedAt: number;
}

/** The last grid, for another run over the same water. */
let recent: (ForecastGridAnswer & { key: string }) | null = null;

/** The public forecast for a passage, for so many days. Throws with a text for the sailor when there is none. */
export async function buildForecastGrid(
  way: readonly LatLng[],
  isLand: LandTest,
  days: number,
  signal?: AbortSignal,
  onProgress?: (progress: ManyPointsProgress) => void,
): Promise<ForecastGridAnswer> {
  const { lattice, atSea } = planRoutingGrid(way, isLand);
  const asked = Math.min(MOST_DAYS, Math.max(2, Math.ceil(days)));
  const key = JSON.stringify([lattice, asked]);
  if (recent?.key === key && Date.now() - recent.fetchedAt < FRESH_MS) return recent;

  const all = nodesOf(lattice);
  const points = atSea.map((node) => {
    const { lat, lng } = all[node] as LatLng;
    return { lat, lng: foldLongitude(lng) };
  });
  const report = (half: number) => (progress: ManyPointsProgress) =>
    onProgress?.({ ...progress, done: half * progress.total + progress.done, total: 2 * progress.total });
  const winds = await fetchManyPoints(
    points,
    { weather: Object.values(WIND_SERIES), days: asked },
    signal,
    report(0),
  );
  // A passage can be routed without the sea; the grid then has no waves.
  const seas = await fetchManyPoints(
    points,
    { marine: Object.values(SEA_SERIES), days: Math.min(asked, MOST_MARINE_DAYS) },
    signal,
    report(1),
  ).catch((error: Error): PointSeries[] => {
    if (signal?.aborted) throw error;
    return [];
  });

  const times = Float64Array.from(winds[0]?.times ?? []);
  const nodes = all.length;
  const series: WeatherGridSummary['series'] = {};
  const fill = (answers: readonly PointSeries[], variables: Partial<Record<WeatherField, string>>) => {
    for (const [field, variable] of Object.entries(variables) as [WeatherField, string][]) {
      const values = emptySeries(times.length * nodes);
      fillSeries(values, nodes, atSea, answers, variable, times);
      if (values.some((value) => !Number.isNaN(value))) series[field] = values;
    }
  };
  fill(winds, WIND_SERIES);
  fill(seas, SEA_SERIES);
  await completeSeries(lattice, times, series);
  const gaps = atSea.filter((node) => Number.isNaN(series.windSpeed?.[node] ?? Number.NaN)).length;
  const grid = weatherGridFromSummary({
    ...lattice,
    times,
    series,
    timeRange: { startMs: times[0] ?? 0, endMs: knownUntil(winds, WIND_SERIES.windSpeed) },
    seaEndMs: knownUntil(seas, SEA_SERIES.waveHeight),
  });
  const fetchedAt = Math.min(...winds.map((wind) => wind.fetchedAt));
  const answer = { grid, gaps, fetchedAt };
  if (seas.length > 0) recent = { ...answer, key };
  return answer;
}
