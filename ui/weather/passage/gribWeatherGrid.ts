import { directionOf } from '../../../common/angles';
import { boxContains, type LatLng } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import {
  type GribField,
  type GribFile,
  type GribGrid,
  type GribTimeStep,
  gribBounds,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nearestGribNodes } from '../grib/decode/gribGrid';
import { completeSeries, emptySeries, latticeAround } from './lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from './weatherGrid';

type Series = WeatherGridSummary['series'];

export const GRIB_FIELDS_IN_GRID = {
  windGust: 'windGust',
  waveHeight: 'waveHeight',
  waveDirection: 'waveDirection',
  wavePeriod: 'wavePeriod',
  windWaveHeight: 'windWaveHeight',
  windWaveDirection: 'windWaveDirection',
  windWavePeriod: 'windWavePeriod',
  swellHeight: 'swellHeight',
  swellDirection: 'swellDirection',
  swellPeriod: 'swellPeriod',
  secondarySwellHeight: 'swell2Height',
  secondarySwellDirection: 'swell2Direction',
  secondarySwellPeriod: 'swell2Period',
  pressure: 'pressure',
  oceanCurrentVelocity: 'currentVelocity',
  oceanCurrentDirection: 'currentDirection',
} as const satisfies Partial<Record<GribField, WeatherField>>;

const SEA_HEIGHTS = ['waveHeight', 'windWaveHeight', 'swellHeight'] as const satisfies GribField[];
/** A grid of a long file has fewer nodes than that of a short one, but always so many. */
const MOST_VALUES = 1_000_000;
const GRIB_NODES = 6000;
/** Of a finer file a node tells the strongest wind around it from Beaufort 6 on, or small storms would fall through. */
const STRONG_MPS = 11;

/** The whole sea where a file tells only its parts: both heights together, running as the higher part. */
function seaOfParts(series: Series): Series {
  const { windWaveHeight, swellHeight } = series;
  if (!windWaveHeight || !swellHeight) {
    const part = windWaveHeight ? 'windWave' : 'swell';
    return {
      waveHeight: series[`${part}Height`],
      waveDirection: series[`${part}Direction`],
      wavePeriod: series[`${part}Period`],
    };
  }
  // A part without a value beside one with it is a part that isn't there.
  const height = (windWaveM: number, swellM: number) =>
    Number.isNaN(windWaveM) && Number.isNaN(swellM) ? Number.NaN : Math.hypot(windWaveM || 0, swellM || 0);
  const higher = (i: number) => ((swellHeight[i] || 0) > (windWaveHeight[i] || 0) ? 'swell' : 'windWave');
  const ofHigher = (field: 'Direction' | 'Period') =>
    windWaveHeight.map((_, i) => series[`${higher(i)}${field}`]?.[i] ?? Number.NaN);
  return {
    waveHeight: windWaveHeight.map((windWaveM, i) => height(windWaveM, swellHeight[i] as number)),
    waveDirection: ofHigher('Direction'),
    wavePeriod: ofHigher('Period'),
  };
}

const goesRound = (grid: GribGrid) => grid.columns * grid.lngStep > 359;

/** Whether a way lies within a file's wind. */
export function coversWay({ timeSteps }: GribFile, way: readonly LatLng[]): boolean {
  const first = timeSteps.find(({ fields }) => fields.windU && fields.windV);
  if (!first) return false;
  const bounds = gribBounds(first);
  if (goesRound(first.grid)) bounds.east = bounds.west + 360;
  return way.every(({ lat, lng }) => boxContains(bounds, lat, lng));
}

/**
 * What a file holds for a passage; null unless it has wind all along and at the time of departure. Of an ensemble its
 * first member speaks. The land must be loaded.
 */
export async function gribToWeatherGrid(
  file: GribFile,
  way: readonly LatLng[],
  departure: number,
): Promise<WeatherGrid | null> {
  const withWind = file.timeSteps.filter(({ fields }) => fields.windU && fields.windV);
  const steps = withWind
    .filter(({ member }) => member === withWind[0]?.member)
    .sort((a, b) => gribStepValidTimeMs(a) - gribStepValidTimeMs(b))
    .filter(
      (step, i, all) => i === 0 || gribStepValidTimeMs(step) > gribStepValidTimeMs(all[i - 1] as typeof step),
    );
  const [first, last] = [steps[0], steps.at(-1)];
  if (!first || !last || gribStepValidTimeMs(last) <= departure) return null;
  const startMs = gribStepValidTimeMs(first);
  if (startMs > departure + 6 * HOUR_MS) return null;
  if (!coversWay(file, way)) return null;

  const { grid } = first;
  const within = goesRound(grid) ? undefined : gribBounds(first);
  const fileStepDeg = Math.max(Math.abs(grid.latStep), grid.lngStep);
  let stepDeg = fileStepDeg;
  let lattice = latticeAround(way, stepDeg, within);
  const mostNodes = Math.max(GRIB_NODES, MOST_VALUES / steps.length);
  while (lattice.rows * lattice.columns > mostNodes) {
    stepDeg *= 2;
    lattice = latticeAround(way, stepDeg, within);
  }

  const all = lattice.rows * lattice.columns;
  const target: GribGrid = { ...lattice, firstLat: lattice.bounds.south, firstLng: lattice.bounds.west };
  const known = new Map<string, { places: Int32Array; nodes: Int32Array | null }>();
  /** For each of our nodes the place in the file that speaks for it. */
  const placesIn = ({ grid: source, fields: { windU, windV } }: GribTimeStep) => {
    const key = JSON.stringify(source);
    const { places, nodes } = known.get(key) ?? {
      // Of a file that is thinned, the edge may lie between two nodes.
      places: nearestGribNodes(source, target, stepDeg / fileStepDeg),
      nodes: stepDeg > fileStepDeg ? nearestGribNodes(target, source, 0.5) : null,
    };
    known.set(key, { places, nodes });
    if (!nodes) return places;
    const strongest = new Float64Array(all).fill(STRONG_MPS ** 2);
    const found = places.slice();
    for (const [place, node] of nodes.entries()) {
      const wind = node < 0 ? 0 : (windU?.[place] ?? 0) ** 2 + (windV?.[place] ?? 0) ** 2;
      if (wind <= (strongest[node] ?? 0)) continue;
      strongest[node] = wind;
      found[node] = place;
    }
    return found;
  };

  const series: Series = {};
  const seriesOf = (field: WeatherField) => {
    series[field] ??= emptySeries(steps.length * all);
    return series[field];
  };
  const breathe = breather();
  for (const [i, step] of steps.entries()) {
    await breathe();
    const at = placesIn(step);
    const { fields } = step;
    const { windU, windV } = fields;
    const [speeds, directions] = [seriesOf('windSpeed'), seriesOf('windDirection')];
    for (const [node, place] of at.entries()) {
      const [u, v] = [windU?.[place] ?? Number.NaN, windV?.[place] ?? Number.NaN];
      speeds[i * all + node] = Math.hypot(u, v) * KNOTS_PER_MPS;
      directions[i * all + node] = directionOf(-u, -v);
    }
    for (const [from, to] of Object.entries(GRIB_FIELDS_IN_GRID) as [GribField, WeatherField][]) {
      const values = fields[from];
      if (!values) continue;
      const ours = seriesOf(to);
      for (const [node, place] of at.entries()) ours[i * all + node] = values[place] ?? Number.NaN;
    }
  }
  if (!series.waveHeight) Object.assign(series, seaOfParts(series));
  const times = Float64Array.from(steps, gribStepValidTimeMs);
  await completeSeries(lattice, times, series);
  const lastSea = steps.findLast(({ fields }) => SEA_HEIGHTS.some((field) => fields[field]));
  return weatherGridFromSummary({
    ...lattice,
    times,
    series,
    timeRange: { startMs, endMs: gribStepValidTimeMs(last) },
    ...(lastSea && { seaEndMs: gribStepValidTimeMs(lastSea) }),
  });
}
