import { directionOf, RAD } from '../../../../common/angles';
import type { LandTest } from '../../../../common/land/landTest';
import { type Box, boxAround, foldLongitude, type LatLng } from '../../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { HOUR_MS } from '../../../../common/utcTime';
import type { PointSeries } from '../../../core/net/manyPoints';
import {
  GRIB_FIELDS,
  type GribField,
  type GribFile,
  type GribGrid,
  type GribTimeStep,
} from '../decode/gribFile';

/** A forecast file out of the weather service's answers for points of an area. */

/** Of 2.5 units each at most: a file costs less than half of what the service gives in a minute. */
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

/** Rows from the south. */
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

const thousandth = (degrees: number) => Math.round(degrees * 1000) / 1000;

/** The nodes with sea within half a step around them: far inland nobody sails. */
function nodesAtSea(grid: GribGrid, isLand: LandTest): number[] {
  const around = [-0.5, 0, 0.5].map((part) => part * grid.latStep);
  return Array.from({ length: Math.max(0, grid.rows) * Math.max(0, grid.columns) }, (_, node) => node).filter(
    (node) => {
      const { lat, lng } = positionOf(grid, node);
      return around.some((north) => around.some((east) => !isLand(lat + north, lng + east)));
    },
  );
}

function positionOf(grid: GribGrid, node: number): LatLng {
  return {
    lat: thousandth(grid.firstLat + Math.floor(node / grid.columns) * grid.latStep),
    lng: thousandth(grid.firstLng + (node % grid.columns) * grid.lngStep),
  };
}

/** The points to ask for: all nodes at sea, or of a large grid evenly every so many of them. */
export function openMeteoGridPoints(bounds: Box, isLand: LandTest): LatLng[] {
  const grid = openMeteoGrid(bounds);
  const nodes = nodesAtSea(grid, isLand);
  const stride = Math.ceil(nodes.length / OPEN_METEO_MAX_POINTS);
  return nodes.filter((_, i) => i % stride === 0).map((node) => positionOf(grid, node));
}

const NEIGHBOURS = 6;

/** For each node the points around it, and how much of its value each gives: together 1. */
interface Shares {
  points: Int32Array;
  shares: Float64Array;
}

/**
 * The shares of a plane laid through the nearest points, the near ones counting most. So an even slope between the
 * points stays even, wherever they lie.
 */
function sharesAt(lat: number, lng: number, points: readonly LatLng[]): { point: number; share: number }[] {
  const near = points
    .map((p, point) => ({ point, x: p.lng - lng, y: p.lat - lat }))
    .map((p) => ({ ...p, distance2: p.x * p.x + p.y * p.y }))
    .sort((a, b) => a.distance2 - b.distance2)
    .slice(0, NEIGHBOURS);
  const [nearest] = near;
  if (!nearest || nearest.distance2 < 1e-6) return nearest ? [{ point: nearest.point, share: 1 }] : [];
  const sum = (of: (p: (typeof near)[number]) => number) =>
    near.reduce((total, p) => total + of(p) / p.distance2, 0);
  const [xx, xy, yy] = [sum((p) => p.x * p.x), sum((p) => p.x * p.y), sum((p) => p.y * p.y)];
  const [x, y] = [sum((p) => p.x), sum((p) => p.y)];
  const slant = xx * yy - xy * xy;
  // Points in one line don't say how the plane lies across it.
  const isPlane = slant > 1e-6 * xx * yy;
  const tiltX = isPlane ? (y * xy - x * yy) / slant : 0;
  const tiltY = isPlane ? (x * xy - y * xx) / slant : 0;
  const shares = near.map((p) => (1 + tiltX * p.x + tiltY * p.y) / p.distance2);
  const whole = shares.reduce((total, share) => total + share, 0);
  return near.map(({ point }, i) => ({ point, share: (shares[i] as number) / whole }));
}

/** Nodes that aren't named get nothing from anywhere, and so no value. */
function sharesOf(grid: GribGrid, nodes: readonly number[], points: readonly LatLng[]): Shares {
  const length = grid.rows * grid.columns * NEIGHBOURS;
  const found = { points: new Int32Array(length), shares: new Float64Array(length) };
  for (const node of nodes) {
    const { lat, lng } = positionOf(grid, node);
    sharesAt(lat, lng, points).forEach(({ point, share }, i) => {
      found.points[node * NEIGHBOURS + i] = point;
      found.shares[node * NEIGHBOURS + i] = share;
    });
  }
  return found;
}

/** Each node's value, within what the points around it have; NaN where most of it is missing. */
function spread({ points, shares }: Shares, values: Float64Array): Float32Array {
  const nodes = new Float32Array(points.length / NEIGHBOURS);
  for (let node = 0, at = 0; node < nodes.length; node++) {
    let total = 0;
    let known = 0;
    let lowest = Number.POSITIVE_INFINITY;
    let highest = Number.NEGATIVE_INFINITY;
    for (const end = at + NEIGHBOURS; at < end; at++) {
      const share = shares[at] as number;
      const value = values[points[at] as number] as number;
      if (share === 0 || Number.isNaN(value)) continue;
      total += share * value;
      known += share;
      if (value < lowest) lowest = value;
      if (value > highest) highest = value;
    }
    const blended = total / known;
    nodes[node] = known > 0.5 ? Math.min(highest, Math.max(lowest, blended)) : Number.NaN;
  }
  return nodes;
}

/** One value a point at one hour; NaN where there is none. */
type Hour = (name: string) => Float64Array;

/** A length and the direction that it comes from or goes to, as its parts towards north and east. */
function parts(lengths: Float64Array, directions: Float64Array) {
  return {
    north: lengths.map((length, i) => length * Math.cos((directions[i] as number) * RAD)),
    east: lengths.map((length, i) => length * Math.sin((directions[i] as number) * RAD)),
  };
}

function fieldsAt(hour: Hour, shares: Shares): GribTimeStep['fields'] {
  const onNodes = (values: Float64Array) => spread(shares, values);
  const wind = parts(hour('windspeed_10m'), hour('winddirection_10m'));
  const current = parts(hour('ocean_current_velocity'), hour('ocean_current_direction'));
  const [currentEast, currentNorth] = [onNodes(current.east), onNodes(current.north)];
  /** Directions have no middle of their own: 355 and 5 meet at 0. */
  const direction = (name: string) => {
    const directions = hour(name);
    const { east, north } = parts(
      directions.map(() => 1),
      directions,
    );
    const [e, n] = [onNodes(east), onNodes(north)];
    return e.map((value, i) => directionOf(value, n[i] as number));
  };
  return {
    // The wind comes from its direction, so it blows the other way.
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

/** What a file holds, by the field that shows it. */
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

/** Steps worked out before yielding to the page: some 25 ms. */
const STEPS_AT_A_TIME = 16;

/**
 * One time step an hour. Both lists have one element a point, in one order; the sea's may be missing. The page gets
 * its turn in between.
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
  const shares = sharesOf(grid, nodesAtSea(grid, isLand), points);
  // The two services can have been asked on either side of midnight.
  const marineOffset = (referenceTime - (marine?.[0]?.times[0] ?? referenceTime)) / HOUR_MS;
  const timeSteps: GribTimeStep[] = [];
  for (const [i, time] of times.entries()) {
    if (i % STEPS_AT_A_TIME === 0) await new Promise((resolve) => setTimeout(resolve));
    const hour: Hour = (name) =>
      Float64Array.from(weather, (point, p) => {
        const series = point.values[name];
        const value = series ? series[i] : marine?.[p]?.values[name]?.[i + marineOffset];
        return value ?? Number.NaN;
      });
    const fields = Object.entries(fieldsAt(hour, shares)).filter(([, values]) =>
      values.some((value) => !Number.isNaN(value)),
    );
    const forecastHour = Math.round((time - referenceTime) / HOUR_MS);
    timeSteps.push({ referenceTime, forecastHour, grid, fields: Object.fromEntries(fields) });
  }
  const held = timeSteps.filter(({ fields }) => fields.windU);
  const parameters = GRIB_FIELDS.filter((field) => held.some(({ fields }) => fields[field])).flatMap(
    (field) => PARAMETERS[field] ?? [],
  );
  const fetchedAt = Math.min(...weather.map((point) => point.fetchedAt));
  return { filename, timeSteps: held, parameters, fetchedAt };
}
