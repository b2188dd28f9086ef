import { directionOf } from '../../../common/angles';
import { type Box, unwrapLongitude } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import {
  type GribField,
  type GribGrid,
  type GribTimeStep,
  gribBounds,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nearestGribNodes } from '../grib/decode/gribGrid';
import { STRONG_MPS } from '../grib/decode/nodeFinder';
import { GRIB_FIELDS_IN_GRID } from '../passage/gribWeatherGrid';
import { latticeOver, withinModels } from '../passage/lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from '../passage/weatherGrid';

/** Maximum number of nodes. More of them aren't legible on a chart. */
const MAX_NODES = 2500;

/**
 * Replaces each node by the one with the strongest wind within half a stride, if that wind is stronger than `STRONG_MPS`: a storm
 * between the drawn nodes must not get lost.
 */
function withStrongestWind({ grid, fields }: GribTimeStep, nodes: Int32Array, stride: number): Int32Array {
  const { windU, windV } = fields;
  const reach = Math.floor(stride / 2);
  if (!windU || !windV || reach === 0) return nodes;
  return nodes.map((node) => {
    if (node < 0) return node;
    const row = Math.floor(node / grid.columns);
    const column = node % grid.columns;
    let strongest = STRONG_MPS ** 2;
    let strongestNode = node;
    for (let r = Math.max(0, row - reach); r <= Math.min(grid.rows - 1, row + reach); r++) {
      for (let c = Math.max(0, column - reach); c <= Math.min(grid.columns - 1, column + reach); c++) {
        const neighbour = r * grid.columns + c;
        const wind = (windU[neighbour] as number) ** 2 + (windV[neighbour] as number) ** 2;
        if (wind <= strongest || Number.isNaN(wind)) continue;
        strongest = wind;
        strongestNode = neighbour;
      }
    }
    return strongestNode;
  });
}

/** One time step of a GRIB file over the visible chart, on the file's own nodes; null outside of the file's area. */
export function gridFromFile(step: GribTimeStep, view: Box): WeatherGrid | null {
  const { grid, fields } = step;
  const file = gribBounds(step);
  // The file's longitudes can lie a full turn away from those of the view.
  const fileMiddleLng = unwrapLongitude((file.west + file.east) / 2, (view.west + view.east) / 2);
  const shift = fileMiddleLng - (file.west + file.east) / 2;
  const isGlobal = grid.columns * grid.lngStep > 359;
  const { south, north } = withinModels(view);
  const latStep = Math.abs(grid.latStep);
  const lngStep = grid.lngStep;
  const area = {
    south: Math.max(south - latStep, file.south),
    north: Math.min(north + latStep, file.north),
    west: isGlobal ? view.west : Math.max(view.west - lngStep, file.west + shift),
    east: isGlobal ? view.east : Math.min(view.east + lngStep, file.east + shift),
  };
  if (area.south >= area.north || area.west >= area.east) return null;

  const origin = { lat: file.south, lng: file.west + shift };
  const overArea = (stride: number) => latticeOver(area, stride * latStep, origin, stride * lngStep);
  let stride = 1;
  while (overArea(stride).rows * overArea(stride).columns > MAX_NODES) stride++;
  const lattice = overArea(stride);
  const target: GribGrid = { ...lattice, firstLat: lattice.bounds.south, firstLng: lattice.bounds.west };
  const nodes = nearestGribNodes(grid, target, 0.5);
  const valuesAt = (values: Float32Array, from = nodes) =>
    Float32Array.from(from, (node) => (node < 0 ? Number.NaN : (values[node] as number)));

  const series: WeatherGridSummary['series'] = {};
  const { windU, windV, temperature } = fields;
  if (windU && windV) {
    const windiestNodes = withStrongestWind(step, nodes, stride);
    const u = valuesAt(windU, windiestNodes);
    const v = valuesAt(windV, windiestNodes);
    series.windSpeed = u.map((east, i) => Math.hypot(east, v[i] as number) * KNOTS_PER_MPS);
    series.windDirection = u.map((east, i) => directionOf(-east, -(v[i] as number)));
  }
  if (temperature) series.temperature = valuesAt(temperature);
  for (const [from, to] of Object.entries(GRIB_FIELDS_IN_GRID) as [GribField, WeatherField][]) {
    const values = fields[from];
    if (values) series[to] = valuesAt(values);
  }
  const timeMs = gribStepValidTimeMs(step);
  const times = Float64Array.of(timeMs);
  return weatherGridFromSummary({ ...lattice, times, series, timeRange: { startMs: timeMs, endMs: timeMs } });
}
