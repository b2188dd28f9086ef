import { directionOf, interpolateAngle, RAD } from '../../../common/angles';
import { isLand, segmentCrossesLand } from '../../../common/land/landTest';
import { type Box, boxAround, haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { breather } from '../../core/breather';
import {
  currentParts,
  interpolateAmount,
  isDirection,
  LONGEST_STEP_MS,
  type WeatherField,
  type WeatherGridSummary,
} from './weatherGrid';

/**
 * Margin of the weather area around a passage: a share of the passage's length, within limits. The router doesn't leave this
 * area. In test runs through Atlantic lows, routes left the bounding box of start and destination by up to an eighth of the
 * passage's length, and by a quarter of it round a storm.
 */
const MARGINS = {
  usual: { minDeg: 2, share: 0.15, maxDeg: 4 },
  wide: { minDeg: 4, share: 0.25, maxDeg: 8 },
};
/** Width of the area around a passage. The `wide` one is fetched when a storm blocks the `usual` one. */
export type SeaRoom = keyof typeof MARGINS;

/** The box around a passage, with one of the two `MARGINS`. */
export function areaAround(path: readonly LatLng[], room: SeaRoom): Box {
  const { south, north, west, east } = boxAround(path) ?? { south: 0, north: 0, west: 0, east: 0 };
  const lengthDeg = haversineNm(south, west, north, east) / 60;
  const { minDeg, share, maxDeg } = MARGINS[room];
  const margin = Math.min(maxDeg, Math.max(minDeg, share * lengthDeg));
  const shrink = Math.cos(Math.min(70, Math.max(-south, north)) * RAD);
  return {
    south: south - margin,
    north: north + margin,
    west: west - margin / shrink,
    east: east + margin / shrink,
  };
}

/** The positions of a weather grid's nodes, without any weather. */
export type Lattice = Pick<WeatherGridSummary, 'bounds' | 'latStep' | 'lngStep' | 'rows' | 'columns'>;

/** Weather isn't fetched or shown farther north or south. */
const HIGHEST_LAT = 80;

/** Limits an area to latitudes up to `HIGHEST_LAT`. */
export const withinModels = (area: Box): Box => ({
  ...area,
  south: Math.max(area.south, -HIGHEST_LAT),
  north: Math.min(area.north, HIGHEST_LAT),
});

/** The number of steps that cover a distance, rounded up except for floating-point errors. */
const stepsOver = (degrees: number, stepDeg: number) => Math.ceil(degrees / stepDeg - 1e-6);

/** A regular lattice that covers an area, with its nodes at multiples of the step from `origin`. */
export function latticeOver(
  { south, west, north, east }: Box,
  stepDeg: number,
  origin: LatLng = { lat: 0, lng: 0 },
  lngStepDeg = stepDeg,
): Lattice {
  const first = {
    lat: origin.lat - stepsOver(origin.lat - south, stepDeg) * stepDeg,
    lng: origin.lng - stepsOver(origin.lng - west, lngStepDeg) * lngStepDeg,
  };
  const rows = stepsOver(north - first.lat, stepDeg) + 1;
  const columns = stepsOver(Math.min(east, west + 360) - first.lng, lngStepDeg) + 1;
  return {
    bounds: {
      south: first.lat,
      west: first.lng,
      north: first.lat + (rows - 1) * stepDeg,
      east: first.lng + (columns - 1) * lngStepDeg,
    },
    latStep: stepDeg,
    lngStep: lngStepDeg,
    rows,
    columns,
  };
}

/**
 * A lattice over the wide area around a passage. If the bounds of a GRIB file are given in `within`, the lattice stays within
 * them and consists of the file's own nodes.
 */
export function latticeAround(path: readonly LatLng[], stepDeg: number, within?: Box): Lattice {
  const area = areaAround(path, 'wide');
  if (!within) return latticeOver(withinModels(area), stepDeg);
  const shiftDeg = unwrapLongitude(within.west, area.west) - within.west;
  const file = {
    south: Math.max(area.south, within.south),
    north: Math.min(area.north, within.north),
    west: Math.max(area.west, within.west + shiftDeg),
    east: Math.min(area.east, within.east + shiftDeg),
  };
  return latticeOver(file, stepDeg, { lat: within.south, lng: within.west + shiftDeg });
}

/** The positions of all nodes, row by row from the south-west. */
export function nodesOf({ bounds, latStep, lngStep, rows, columns }: Lattice): LatLng[] {
  return Array.from({ length: rows * columns }, (_, node) => ({
    lat: bounds.south + Math.floor(node / columns) * latStep,
    lng: bounds.west + (node % columns) * lngStep,
  }));
}

/** Whether the wind is missing at any node at sea, or everywhere for more than a day. The land data must be loaded. */
export function hasWindGaps({ series, times, timeRange, ...lattice }: WeatherGridSummary): boolean {
  const { windSpeed } = series;
  if (!windSpeed) return true;
  const hours = Array.from(times.keys()).filter(
    (hour) => (times[hour] as number) <= (timeRange?.endMs ?? Infinity),
  );
  // The first hour has none before it, and so no gap.
  if (hours.some((hour) => (times[hour] as number) - (times[hour - 1] ?? Infinity) > LONGEST_STEP_MS))
    return true;
  const places = nodesOf(lattice);
  return places.some(
    ({ lat, lng }, node) =>
      hours.some((hour) => Number.isNaN(windSpeed[hour * places.length + node])) && !isLand(lat, lng),
  );
}

/** A series without any value yet: all NaN. */
export const emptySeries = (length: number) => new Float32Array(length).fill(Number.NaN);

/** Half a cell of the coarser models, for which water this close to a shore is land. */
const INSHORE_DEG = 0.5;

/** Maximum distance inland at which weather from off the coast is still used. No fjord is longer. */
const INLAND_NM = 300;

/** Tells for each node whether it is on land or close to it. The land data must be loaded. */
const inshoreNodes = (lattice: Lattice): boolean[] =>
  nodesOf(lattice).map(
    ({ lat, lng }) =>
      isLand(lat, lng) ||
      segmentCrossesLand(lat - INSHORE_DEG, lng, lat + INSHORE_DEG, lng) ||
      segmentCrossesLand(lat, lng - INSHORE_DEG, lat, lng + INSHORE_DEG),
  );

/**
 * Finds, for each inshore node without a value, the nearest node that has one. Searches outward from the known nodes, through
 * inshore nodes only, so that a value doesn't cross the open sea.
 */
function nearestWithValue(
  { rows, columns, latStep }: Lattice,
  isInshore: readonly boolean[],
  hasValue: (node: number) => boolean,
): [node: number, source: number][] {
  const sources = new Map<number, number>();
  let edge = isInshore.flatMap((_, node) => (hasValue(node) ? [node] : []));
  for (let steps = 1 + Math.floor(INLAND_NM / (60 * latStep)); steps > 0; steps--) {
    const nextEdge: number[] = [];
    for (const node of edge) {
      const column = node % columns;
      const west = column > 0 ? node - 1 : -1;
      const east = column < columns - 1 ? node + 1 : -1;
      for (const neighbour of [node - columns, west, east, node + columns]) {
        if (neighbour < 0 || neighbour >= rows * columns) continue;
        if (!isInshore[neighbour] || hasValue(neighbour) || sources.has(neighbour)) continue;
        sources.set(neighbour, sources.get(node) ?? node);
        nextEdge.push(neighbour);
      }
    }
    edge = nextEdge;
  }
  return [...sources];
}

/**
 * Fills gaps in place: hours are interpolated over up to `longestGapMs`, and nodes on or near land, where a coarse model has
 * no sea, get the values from off the coast. Gaps farther out stay NaN. Returns the fields of which hours were interpolated.
 */
export async function completeSeries(
  lattice: Lattice,
  times: Float64Array,
  series: WeatherGridSummary['series'],
  longestGapMs = LONGEST_STEP_MS,
): Promise<ReadonlySet<WeatherField>> {
  const bridgedFields = new Set<WeatherField>();
  const isInshore = inshoreNodes(lattice);
  const nodes = lattice.rows * lattice.columns;
  const breathe = breather();
  const parts = currentParts(series);
  const fields = { ...series, ...(parts && { currentVelocity: parts.north, currentDirection: parts.east }) };
  for (const [field, data] of Object.entries(fields) as [WeatherField, Float32Array | undefined][]) {
    if (!data) continue;
    await breathe();
    const isAngle = isDirection(field) && data !== parts?.east;
    const interpolate = isAngle ? interpolateAngle : interpolateAmount;
    /** Index of each node's last hour with a value so far; -1 if there is none. */
    const lastHours = new Int32Array(nodes).fill(-1);
    for (let hour = 0, index = 0; hour < times.length; hour++) {
      for (let node = 0; node < nodes; node++, index++) {
        const value = data[index] as number;
        if (Number.isNaN(value)) continue;
        const before = lastHours[node] as number;
        lastHours[node] = hour;
        if (before === -1 || before === hour - 1) continue;
        const beforeMs = times[before] as number;
        const gapMs = (times[hour] as number) - beforeMs;
        if (gapMs > longestGapMs) continue;
        bridgedFields.add(field);
        const valueBefore = data[before * nodes + node] as number;
        for (let gap = before + 1; gap < hour; gap++) {
          const elapsed = ((times[gap] as number) - beforeMs) / gapMs;
          data[gap * nodes + node] = interpolate(valueBefore, value, elapsed);
        }
      }
    }
    const sources = nearestWithValue(lattice, isInshore, (node) => lastHours[node] !== -1);
    for (let hour = 0; hour < data.length; hour += nodes)
      for (const [node, source] of sources) data[hour + node] = data[hour + source] as number;
  }
  if (parts) fillCurrents(series, parts);
  return bridgedFields;
}

/** Fills the gaps in a series of currents from their northward and eastward parts. */
function fillCurrents(
  { currentVelocity: velocity, currentDirection: direction }: WeatherGridSummary['series'],
  { north, east }: NonNullable<ReturnType<typeof currentParts>>,
) {
  if (!velocity || !direction) return;
  for (const [i, northward] of north.entries()) {
    if (!Number.isNaN((velocity[i] as number) + (direction[i] as number))) continue;
    const eastward = east[i] as number;
    velocity[i] = Math.hypot(northward, eastward);
    direction[i] = directionOf(eastward, northward);
  }
}
