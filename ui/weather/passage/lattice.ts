import { RAD } from '../../../common/angles';
import { isLand, segmentCrossesLand } from '../../../common/land/landTest';
import { type Box, boxAround, haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { breather } from '../../core/breather';
import {
  isDirection,
  LONGEST_STEP_MS,
  turned,
  type WeatherField,
  type WeatherGridSummary,
} from './weatherGrid';

/**
 * Weather is known so many degrees around a passage, and the router stays within. Routed through lows on the Atlantic,
 * passages stray from the box around their ends by up to an eighth of their length; round a storm by twice as much.
 */
const MARGINS = {
  usual: { leastDeg: 2, share: 0.15, mostDeg: 4 },
  wide: { leastDeg: 4, share: 0.25, mostDeg: 8 },
};
export type SeaRoom = keyof typeof MARGINS;

export function areaAround(way: readonly LatLng[], room: SeaRoom): Box {
  const { south, north, west, east } = boxAround(way) ?? { south: 0, north: 0, west: 0, east: 0 };
  const lengthDeg = haversineNm(south, west, north, east) / 60;
  const { leastDeg, share, mostDeg } = MARGINS[room];
  const margin = Math.min(mostDeg, Math.max(leastDeg, share * lengthDeg));
  const shrink = Math.cos(Math.min(70, Math.max(-south, north)) * RAD);
  return {
    south: south - margin,
    north: north + margin,
    west: west - margin / shrink,
    east: east + margin / shrink,
  };
}

export type Lattice = Pick<WeatherGridSummary, 'bounds' | 'latStep' | 'lngStep' | 'rows' | 'columns'>;

/** The weather models have nothing useful farther north or south. */
const HIGHEST_LAT = 80;

export const withinModels = (area: Box): Box => ({
  ...area,
  south: Math.max(area.south, -HIGHEST_LAT),
  north: Math.min(area.north, HIGHEST_LAT),
});

/** The least number of whole steps that reach so far; rounding adds none. */
const stepsOver = (degrees: number, stepDeg: number) => Math.ceil(degrees / stepDeg - 1e-6);

/** Even nodes over an area, whole steps away from the origin, and around it where its edge lies between two. */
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

/** Even nodes over the wide area of a passage. Within the box of a file they lie on the file's own nodes. */
export function latticeAround(way: readonly LatLng[], stepDeg: number, within?: Box): Lattice {
  const area = areaAround(way, 'wide');
  if (!within) return latticeOver(withinModels(area), stepDeg);
  const turn = unwrapLongitude(within.west, area.west) - within.west;
  const file = {
    south: Math.max(area.south, within.south),
    north: Math.min(area.north, within.north),
    west: Math.max(area.west, within.west + turn),
    east: Math.min(area.east, within.east + turn),
  };
  return latticeOver(file, stepDeg, { lat: within.south, lng: within.west + turn });
}

export function nodesOf({ bounds, latStep, lngStep, rows, columns }: Lattice): LatLng[] {
  return Array.from({ length: rows * columns }, (_, node) => ({
    lat: bounds.south + Math.floor(node / columns) * latStep,
    lng: bounds.west + (node % columns) * lngStep,
  }));
}

/** Whether part of the sea lacks wind for some of the time that the grid tells of. The land must be loaded. */
export function hasWindGaps({ series, times, timeRange, ...lattice }: WeatherGridSummary): boolean {
  const { windSpeed } = series;
  if (!windSpeed) return true;
  const hours = Array.from(times.keys()).filter(
    (hour) => (times[hour] as number) <= (timeRange?.endMs ?? Infinity),
  );
  if (hours.some((hour) => (times[hour] as number) - (times[hour - 1] ?? Infinity) > LONGEST_STEP_MS))
    return true;
  const places = nodesOf(lattice);
  return places.some(
    ({ lat, lng }, node) =>
      hours.some((hour) => Number.isNaN(windSpeed[hour * places.length + node])) && !isLand(lat, lng),
  );
}

/** Nothing known yet. */
export const emptySeries = (length: number) => new Float32Array(length).fill(Number.NaN);

/** Half a cell of the coarser models, which take water this close to a shore for land. */
const INSHORE_DEG = 0.5;

/** The weather off the coast serves so far inland: up the longest fjords. */
const INLAND_NM = 300;

/** Which nodes lie on land or near it. The land must be loaded. */
const inshoreNodes = (lattice: Lattice): boolean[] =>
  nodesOf(lattice).map(
    ({ lat, lng }) =>
      isLand(lat, lng) ||
      segmentCrossesLand(lat - INSHORE_DEG, lng, lat + INSHORE_DEG, lng) ||
      segmentCrossesLand(lat, lng - INSHORE_DEG, lat, lng + INSHORE_DEG),
  );

/** For each inshore node without a value the nearest one that has any, counted in nodes along the shore. */
function nodesOffCoast(
  { rows, columns, latStep }: Lattice,
  isInshore: readonly boolean[],
  isKnown: (node: number) => boolean,
): [node: number, offCoast: number][] {
  const found = new Map<number, number>();
  let edge = isInshore.flatMap((_, node) => (isKnown(node) ? [node] : []));
  for (let steps = 1 + Math.floor(INLAND_NM / (60 * latStep)); steps > 0; steps--) {
    const next: number[] = [];
    for (const node of edge) {
      const column = node % columns;
      const around = [node - columns, column > 0 ? node - 1 : -1, column < columns - 1 ? node + 1 : -1];
      for (const other of [...around, node + columns]) {
        if (other < 0 || other >= rows * columns) continue;
        if (!isInshore[other] || isKnown(other) || found.has(other)) continue;
        found.set(other, found.get(node) ?? node);
        next.push(other);
      }
    }
    edge = next;
  }
  return [...found];
}

/**
 * Adds what is known well enough though the source doesn't tell it: hours between two that it tells, and ashore, where
 * a coarse grid has only land, the weather off the coast. Gaps at sea stay gaps. Returns the fields that lacked hours.
 */
export async function completeSeries(
  lattice: Lattice,
  times: Float64Array,
  series: WeatherGridSummary['series'],
  longestGapMs = LONGEST_STEP_MS,
): Promise<ReadonlySet<WeatherField>> {
  const bridged = new Set<WeatherField>();
  const isInshore = inshoreNodes(lattice);
  const nodes = lattice.rows * lattice.columns;
  const breathe = breather();
  for (const [field, data] of Object.entries(series) as [WeatherField, Float32Array | undefined][]) {
    if (!data) continue;
    await breathe();
    const mix = isDirection(field) ? turned : (a: number, b: number, part: number) => a + (b - a) * part;
    const lastKnown = new Int32Array(nodes).fill(-1);
    for (let hour = 0, at = 0; hour < times.length; hour++) {
      for (let node = 0; node < nodes; node++, at++) {
        const value = data[at] as number;
        if (Number.isNaN(value)) continue;
        const before = lastKnown[node] as number;
        lastKnown[node] = hour;
        if (before === -1 || before === hour - 1) continue;
        const [from, span] = [times[before] as number, (times[hour] as number) - (times[before] as number)];
        if (span > longestGapMs) continue;
        bridged.add(field);
        const earlier = data[before * nodes + node] as number;
        for (let gap = before + 1; gap < hour; gap++)
          data[gap * nodes + node] = mix(earlier, value, ((times[gap] as number) - from) / span);
      }
    }
    const ashore = nodesOffCoast(lattice, isInshore, (node) => lastKnown[node] !== -1);
    for (let hour = 0; hour < data.length; hour += nodes)
      for (const [node, offCoast] of ashore) data[hour + node] = data[hour + offCoast] as number;
  }
  return bridged;
}
