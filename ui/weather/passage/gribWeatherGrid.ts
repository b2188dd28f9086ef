import { directionOf } from '../../../common/angles';
import { boxContains, type LatLng } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import {
  type GribField,
  type GribFile,
  type GribGrid,
  type GribTimeStep,
  gribBounds,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nodeFinder } from '../grib/decode/nodeFinder';
import { completeSeries, emptySeries, latticeAround } from './lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from './weatherGrid';

type Series = WeatherGridSummary['series'];

/** The fields that a weather grid takes over unchanged from a GRIB file: the name in the file, then that in the grid. */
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

/** Maximum number of values of a field (nodes × steps). A larger grid is thinned. */
const MAX_VALUES = 1_000_000;
/** A grid with up to this many nodes is never thinned, however many steps it has. */
const NEVER_THINNED_NODES = 6000;
/** Maximum time from the departure to the beginning of a file. */
const LATEST_START_MS = 6 * HOUR_MS;

const goesRound = (grid: GribGrid) => grid.columns * grid.lngStep > 359;

/** Whether the area of a file's wind contains a route. */
export function coversRoute({ timeSteps }: GribFile, path: readonly LatLng[]): boolean {
  const first = timeSteps.find(({ fields }) => fields.windU && fields.windV);
  if (!first) return false;
  const bounds = gribBounds(first);
  if (goesRound(first.grid)) bounds.east = bounds.west + 360;
  return path.every(({ lat, lng }) => boxContains(bounds, lat, lng));
}

/** The steps that have wind, sorted by time, without duplicates. Of an ensemble only those of the first member. */
function stepsWithWind({ timeSteps }: GribFile): GribTimeStep[] {
  const withWind = timeSteps.filter(({ fields }) => fields.windU && fields.windV);
  return withWind
    .filter(({ member }) => member === withWind[0]?.member)
    .sort((a, b) => gribStepValidTimeMs(a) - gribStepValidTimeMs(b))
    .filter((step, i, steps) => {
      const previous = steps[i - 1];
      return !previous || gribStepValidTimeMs(step) > gribStepValidTimeMs(previous);
    });
}

/**
 * The file's nodes around a passage. If there are too many, only every second, fourth, eighth … row and column is used;
 * `thinning` is that number.
 */
function latticeInFile(path: readonly LatLng[], step: GribTimeStep, stepCount: number) {
  const { grid } = step;
  const bounds = goesRound(grid) ? undefined : gribBounds(step);
  const fileStepDeg = Math.max(Math.abs(grid.latStep), grid.lngStep);
  const maxNodes = Math.max(NEVER_THINNED_NODES, MAX_VALUES / stepCount);
  let thinning = 1;
  let lattice = latticeAround(path, fileStepDeg, bounds);
  while (lattice.rows * lattice.columns > maxNodes) {
    thinning *= 2;
    lattice = latticeAround(path, thinning * fileStepDeg, bounds);
  }
  return { lattice, thinning };
}

/** Reads all fields of the steps at the lattice's nodes. */
async function readSeries(
  steps: readonly GribTimeStep[],
  nodes: number,
  findNodes: (step: GribTimeStep) => Int32Array,
): Promise<Series> {
  const series: Series = {};
  const seriesOf = (field: WeatherField) => {
    series[field] ??= emptySeries(steps.length * nodes);
    return series[field];
  };
  const breathe = breather();
  for (const [i, step] of steps.entries()) {
    await breathe();
    const sources = findNodes(step);
    const { windU, windV } = step.fields;
    const speeds = seriesOf('windSpeed');
    const directions = seriesOf('windDirection');
    for (const [node, source] of sources.entries()) {
      const u = windU?.[source] ?? Number.NaN;
      const v = windV?.[source] ?? Number.NaN;
      speeds[i * nodes + node] = Math.hypot(u, v) * KNOTS_PER_MPS;
      directions[i * nodes + node] = directionOf(-u, -v);
    }
    for (const [gribField, field] of Object.entries(GRIB_FIELDS_IN_GRID) as [GribField, WeatherField][]) {
      const values = step.fields[gribField];
      if (!values) continue;
      const data = seriesOf(field);
      for (const [node, source] of sources.entries()) data[i * nodes + node] = values[source] ?? Number.NaN;
    }
  }
  return series;
}

/**
 * Converts a GRIB file to the weather grid of a passage; null if its wind doesn't cover the whole route, ends before the
 * departure or begins more than six hours after it. Of an ensemble the first member is used.
 */
export async function gribToWeatherGrid(
  file: GribFile,
  path: readonly LatLng[],
  departure: number,
): Promise<WeatherGrid | null> {
  const steps = stepsWithWind(file);
  const first = steps[0];
  const last = steps.at(-1);
  if (!first || !last || !coversRoute(file, path)) return null;
  const startMs = gribStepValidTimeMs(first);
  const endMs = gribStepValidTimeMs(last);
  if (endMs <= departure || startMs > departure + LATEST_START_MS) return null;

  const { lattice, thinning } = latticeInFile(path, first, steps.length);
  const nodes = lattice.rows * lattice.columns;
  const target = { ...lattice, firstLat: lattice.bounds.south, firstLng: lattice.bounds.west };
  // The outermost nodes of a thinned lattice can lie up to `thinning` steps beyond the file's edge.
  const series = await readSeries(steps, nodes, nodeFinder(target, thinning));
  const times = Float64Array.from(steps, gribStepValidTimeMs);
  await ensureLandLoaded();
  await completeSeries(lattice, times, series);
  const lastSea = steps.findLast(({ fields }) => fields.waveHeight);
  return weatherGridFromSummary({
    ...lattice,
    times,
    series,
    timeRange: { startMs, endMs },
    ...(lastSea && { seaEndMs: gribStepValidTimeMs(lastSea) }),
  });
}
