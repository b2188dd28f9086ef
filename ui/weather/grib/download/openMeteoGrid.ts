import { directionOf, RAD } from '../../../../common/angles';
import type { LandTest } from '../../../../common/land/landTest';
import { type Box, boxAround, foldLongitude, type LatLng } from '../../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { HOUR_MS } from '../../../../common/utcTime';
import { breather } from '../../../core/breather';
import type { PointSeries } from '../../../core/net/manyPoints';
import {
  GRIB_FIELDS,
  type GribField,
  type GribFile,
  type GribGrid,
  type GribTimeStep,
} from '../decode/gribFile';

/** Converts the weather service's forecasts for single points to a `GribFile` with a regular grid. */

/**
 * Maximum number of points for a file. Each counts as up to 2.5 calls, so a file uses at most half of the service's
 * limit per minute.
 */
const OPEN_METEO_MAX_POINTS = 120;
const ROUTE_MARGIN_DEG = 2;

export const OPEN_METEO_WEATHER = ['windspeed_10m', 'winddirection_10m', 'windgusts_10m', 'pressure_msl'];
export const OPEN_METEO_MARINE = [
  'wave_height',
  'wave_direction',
  'wave_period',
  'wind_wave_height',
  'wind_wave_direction',
  'wind_wave_period',
  'swell_wave_height',
  'swell_wave_direction',
  'swell_wave_period',
  'ocean_current_velocity',
  'ocean_current_direction',
  'sea_level_height_msl',
];

/** The box around waypoints, with a margin; null without any. */
export function waypointBoundsWithMargin(
  waypoints: readonly LatLng[],
  marginDeg = ROUTE_MARGIN_DEG,
): Box | null {
  return boxAround(waypoints, marginDeg);
}

/** Degrees between the nodes of an area's grid. */
export function openMeteoGridResolution({ south, west, north, east }: Box): number {
  const span = Math.max(north - south, east - west);
  if (span > 30) return 2;
  if (span > 15) return 1;
  return span > 5 ? 0.5 : 0.25;
}

/** The grid of an area, with its first row in the south. */
export function openMeteoGrid(bounds: Box): GribGrid {
  const step = openMeteoGridResolution(bounds);
  const count = (from: number, to: number) => Math.floor((to - from) / step + 1e-9) + 1;
  return {
    rows: count(bounds.south, bounds.north),
    columns: count(bounds.west, bounds.east),
    firstLat: bounds.south,
    firstLng: foldLongitude(bounds.west),
    latStep: step,
    lngStep: step,
  };
}

const roundDegrees = (degrees: number) => Math.round(degrees * 1000) / 1000;

/** The nodes with sea within half a step around them. */
function nodesAtSea(grid: GribGrid, isLand: LandTest): number[] {
  const around = [-0.5, 0, 0.5].map((steps) => steps * grid.latStep);
  return Array.from({ length: Math.max(0, grid.rows) * Math.max(0, grid.columns) }, (_, node) => node).filter(
    (node) => {
      const { lat, lng } = positionOf(grid, node);
      return around.some((north) => around.some((east) => !isLand(lat + north, lng + east)));
    },
  );
}

function positionOf(grid: GribGrid, node: number): LatLng {
  return {
    lat: roundDegrees(grid.firstLat + Math.floor(node / grid.columns) * grid.latStep),
    lng: roundDegrees(grid.firstLng + (node % grid.columns) * grid.lngStep),
  };
}

/** The points to fetch: all nodes at sea, or in a large grid every n-th of them. */
export function openMeteoGridPoints(bounds: Box, isLand: LandTest): LatLng[] {
  const grid = openMeteoGrid(bounds);
  const nodes = nodesAtSea(grid, isLand);
  const stride = Math.ceil(nodes.length / OPEN_METEO_MAX_POINTS);
  return nodes.filter((_, i) => i % stride === 0).map((node) => positionOf(grid, node));
}

const NEIGHBOURS = 6;

/** Interpolation weights: for each node the indices of its `NEIGHBOURS` nearest points, and their weights, whose sum is 1. */
interface Weights {
  points: Int32Array;
  weights: Float64Array;
}

/**
 * The nearest points to a place, with the weights that interpolate their values. A plane is fitted to the points by weighted
 * least squares. So a pressure that falls evenly towards the north also does so between the points; a mean would make steps.
 */
function weightsAt(lat: number, lng: number, points: readonly LatLng[]): { point: number; weight: number }[] {
  const near = points
    .map((p, point) => ({ point, x: p.lng - lng, y: p.lat - lat }))
    .map((p) => ({ ...p, distance2: p.x * p.x + p.y * p.y }))
    .sort((a, b) => a.distance2 - b.distance2)
    .slice(0, NEIGHBOURS);
  const [nearest] = near;
  if (!nearest || nearest.distance2 < 1e-6) return nearest ? [{ point: nearest.point, weight: 1 }] : [];
  const sum = (termOf: (p: (typeof near)[number]) => number) =>
    near.reduce((total, p) => total + termOf(p) / p.distance2, 0);
  const xx = sum((p) => p.x * p.x);
  const xy = sum((p) => p.x * p.y);
  const yy = sum((p) => p.y * p.y);
  const x = sum((p) => p.x);
  const y = sum((p) => p.y);
  const determinant = xx * yy - xy * xy;
  // Points in one line don't determine the plane's tilt across it.
  const isPlane = determinant > 1e-6 * xx * yy;
  const tiltX = isPlane ? (y * xy - x * yy) / determinant : 0;
  const tiltY = isPlane ? (x * xy - y * xx) / determinant : 0;
  const weights = near.map((p) => (1 + tiltX * p.x + tiltY * p.y) / p.distance2);
  const totalWeight = weights.reduce((total, weight) => total + weight, 0);
  return near.map(({ point }, i) => ({ point, weight: (weights[i] as number) / totalWeight }));
}

/** The weights of all `nodes`. Others have weights of 0, and so get no value. */
function weightsOf(grid: GribGrid, nodes: readonly number[], points: readonly LatLng[]): Weights {
  const length = grid.rows * grid.columns * NEIGHBOURS;
  const result: Weights = { points: new Int32Array(length), weights: new Float64Array(length) };
  for (const node of nodes) {
    const { lat, lng } = positionOf(grid, node);
    weightsAt(lat, lng, points).forEach(({ point, weight }, i) => {
      result.points[node * NEIGHBOURS + i] = point;
      result.weights[node * NEIGHBOURS + i] = weight;
    });
  }
  return result;
}

/**
 * Interpolates to all nodes, limited to the range of the points used. NaN where points with half or more of the weight have no
 * value.
 */
function interpolate({ points, weights }: Weights, values: Float64Array): Float32Array {
  const nodes = new Float32Array(points.length / NEIGHBOURS);
  for (let node = 0, index = 0; node < nodes.length; node++) {
    let total = 0;
    let knownWeight = 0;
    let lowest = Number.POSITIVE_INFINITY;
    let highest = Number.NEGATIVE_INFINITY;
    for (const end = index + NEIGHBOURS; index < end; index++) {
      const weight = weights[index] as number;
      const value = values[points[index] as number] as number;
      if (weight === 0 || Number.isNaN(value)) continue;
      total += weight * value;
      knownWeight += weight;
      if (value < lowest) lowest = value;
      if (value > highest) highest = value;
    }
    const mean = total / knownWeight;
    nodes[node] = knownWeight > 0.5 ? Math.min(highest, Math.max(lowest, mean)) : Number.NaN;
  }
  return nodes;
}

/** Returns a series' values at one hour, one for each point; NaN where there is none. */
type ValuesAtHour = (name: string) => Float64Array;

/** The components of vectors towards north and east. */
function components(lengths: Float64Array, directions: Float64Array) {
  return {
    north: lengths.map((length, i) => length * Math.cos((directions[i] as number) * RAD)),
    east: lengths.map((length, i) => length * Math.sin((directions[i] as number) * RAD)),
  };
}

function fieldsAt(hour: ValuesAtHour, weights: Weights): GribTimeStep['fields'] {
  const onNodes = (values: Float64Array) => interpolate(weights, values);
  const wind = components(hour('windspeed_10m'), hour('winddirection_10m'));
  const current = components(hour('ocean_current_velocity'), hour('ocean_current_direction'));
  const currentEast = onNodes(current.east);
  const currentNorth = onNodes(current.north);
  /** Interpolates directions as unit vectors, because the mean of 355 and 5 is 0, not 180. */
  const direction = (name: string) => {
    const directions = hour(name);
    const { east, north } = components(
      directions.map(() => 1),
      directions,
    );
    const e = onNodes(east);
    const n = onNodes(north);
    return e.map((value, i) => directionOf(value, n[i] as number));
  };
  return {
    // Negative, because the direction is that which the wind comes from.
    windU: onNodes(wind.east.map((part) => -part / KNOTS_PER_MPS)),
    windV: onNodes(wind.north.map((part) => -part / KNOTS_PER_MPS)),
    windGust: onNodes(hour('windgusts_10m')),
    pressure: onNodes(hour('pressure_msl')),
    waveHeight: onNodes(hour('wave_height')),
    waveDirection: direction('wave_direction'),
    wavePeriod: onNodes(hour('wave_period')),
    windWaveHeight: onNodes(hour('wind_wave_height')),
    windWaveDirection: direction('wind_wave_direction'),
    windWavePeriod: onNodes(hour('wind_wave_period')),
    swellHeight: onNodes(hour('swell_wave_height')),
    swellDirection: direction('swell_wave_direction'),
    swellPeriod: onNodes(hour('swell_wave_period')),
    oceanCurrentVelocity: currentEast.map((east, i) => Math.hypot(east, currentNorth[i] as number)),
    oceanCurrentDirection: currentEast.map((east, i) => directionOf(east, currentNorth[i] as number)),
    seaLevelHeight: onNodes(hour('sea_level_height_msl')),
  };
}

/** The names under which a file lists its fields. */
const PARAMETERS: Partial<Record<GribField, string>> = {
  windU: 'wind_u',
  windV: 'wind_v',
  windGust: 'wind_gust',
  pressure: 'pressure',
  waveHeight: 'wave_height',
  waveDirection: 'wave_direction',
  wavePeriod: 'wave_period',
  windWaveHeight: 'wind_wave_height',
  windWaveDirection: 'wind_wave_direction',
  windWavePeriod: 'wind_wave_period',
  swellHeight: 'swell_height',
  swellDirection: 'swell_direction',
  swellPeriod: 'swell_period',
  oceanCurrentVelocity: 'current_speed',
  oceanCurrentDirection: 'current_direction',
};

/**
 * Builds a file with a time step for each hour. `weather` and `marine` have the same points in the same order; `marine` is
 * null without waves.
 */
export async function buildOpenMeteoGrib(
  weather: readonly PointSeries[],
  marine: readonly PointSeries[] | null,
  bounds: Box,
  filename: string,
  isLand: LandTest,
): Promise<GribFile> {
  const grid = openMeteoGrid(bounds);
  const times = weather[0]?.times ?? [];
  const referenceTime = times[0] ?? 0;
  const points = weather.map(({ lat, lng }) => ({ lat, lng }));
  const weights = weightsOf(grid, nodesAtSea(grid, isLand), points);
  // If midnight passed between the requests to the two services, their series start on different days.
  const marineOffset = (referenceTime - (marine?.[0]?.times[0] ?? referenceTime)) / HOUR_MS;
  const timeSteps: GribTimeStep[] = [];
  const breathe = breather();
  for (const [i, time] of times.entries()) {
    await breathe();
    const hour: ValuesAtHour = (name) =>
      Float64Array.from(weather, (point, p) => {
        const series = point.values[name];
        const value = series ? series[i] : marine?.[p]?.values[name]?.[i + marineOffset];
        return value ?? Number.NaN;
      });
    const fields = Object.entries(fieldsAt(hour, weights)).filter(([, values]) =>
      values.some((value) => !Number.isNaN(value)),
    );
    const forecastHour = Math.round((time - referenceTime) / HOUR_MS);
    timeSteps.push({ referenceTime, forecastHour, grid, fields: Object.fromEntries(fields) });
  }
  const stepsWithWind = timeSteps.filter(({ fields }) => fields.windU);
  const parameters = GRIB_FIELDS.filter((field) => stepsWithWind.some(({ fields }) => fields[field])).flatMap(
    (field) => PARAMETERS[field] ?? [],
  );
  const fetchedAt = Math.min(...weather.map((point) => point.fetchedAt));
  return { filename, timeSteps: stepsWithWind, parameters, fetchedAt };
}
