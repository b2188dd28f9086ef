import { boxContains, type LatLng, longitudeDifference } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { type LoadedWeather, POINT_REACH_DEG, type WeatherHere, weatherAt } from '../at/weatherAt';
import { emptySeries, type Lattice, latticeOver, nodesOf } from './lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
  weatherGridTransferSummary,
} from './weatherGrid';

/** Reads a field from the result of `weatherAt`; undefined if it is unknown. */
type ReadField = (weather: WeatherHere) => number | undefined;

const PRESSURE = { pressure: ({ pressure }) => pressure?.value } satisfies Record<string, ReadField>;
const CURRENTS = {
  currentVelocity: ({ current }) => current?.value.velocity,
  currentDirection: ({ current }) => current?.value.direction,
} satisfies Record<string, ReadField>;

/** Length of the marine service's forecast. */
const CURRENT_HOURS = (8 * DAY_MS) / HOUR_MS;
/** Maximum number of nodes in the grid of currents. They have a value for each hour, so a finer grid would be too large. */
const CURRENT_NODES = 1500;

/**
 * Adds currents and pressure from the cached forecasts to the grid of a GRIB file that has none, so that the router uses the
 * same values as the views that show the passage.
 */
export async function withCachedForecasts(
  grid: WeatherGrid,
  loadedWeather: LoadedWeather,
): Promise<WeatherGrid> {
  const { times, series, bounds } = grid;
  const startMs = Math.max(times[0] ?? 0, Math.floor((loadedWeather.warningsAtMs ?? 0) / HOUR_MS) * HOUR_MS);
  const hours = Math.min(CURRENT_HOURS, ((times.at(-1) ?? 0) - startMs) / HOUR_MS + 1);
  const summary: WeatherGridSummary = weatherGridTransferSummary(grid);
  if (!series.pressure)
    summary.series = { ...series, ...(await seriesFrom(loadedWeather, grid, times, PRESSURE)) };
  if (!series.currentVelocity && hours > 1) {
    let stepDeg = Math.max(grid.latStep, grid.lngStep);
    let lattice = latticeOver(bounds, stepDeg);
    while (lattice.rows * lattice.columns > CURRENT_NODES) {
      stepDeg *= 1.5;
      lattice = latticeOver(bounds, stepDeg);
    }
    // Hourly, since a tide can turn between two steps of a file.
    const byHour = Float64Array.from({ length: hours }, (_, hour) => startMs + hour * HOUR_MS);
    const currents = await seriesFrom(loadedWeather, lattice, byHour, CURRENTS);
    const timeRange = { startMs, endMs: byHour.at(-1) ?? startMs };
    if (currents) summary.currents = { ...lattice, times: byHour, series: currents, timeRange };
  }
  return weatherGridFromSummary(summary);
}

/** Reads fields of the cached forecasts at the nodes of a lattice; null if they have none there. */
async function seriesFrom(
  loadedWeather: LoadedWeather,
  lattice: Lattice,
  times: Float64Array,
  fields: Partial<Record<WeatherField, ReadField>>,
): Promise<WeatherGridSummary['series'] | null> {
  const readers = Object.entries(fields) as [WeatherField, ReadField][];
  // Areas are reduced to these fields, since `weatherAt` would read every other field too at each node and hour.
  const areas = loadedWeather.areas.map((area) => {
    const { series, ...summary } = weatherGridTransferSummary(area.grid);
    const wantedSeries = Object.fromEntries(readers.map(([field]) => [field, series[field]]));
    return { ...area, grid: weatherGridFromSummary({ ...summary, series: wantedSeries }) };
  });
  const points = [...loadedWeather.points];
  const forecasts: LoadedWeather = { ...loadedWeather, file: null, areas, points };
  // A place at the edge of a forecast's usual reach is interpolated between four nodes. Some of them lie up to a step farther
  // out, so the reach is extended by a step.
  const reachDeg = POINT_REACH_DEG + Math.max(lattice.latStep, lattice.lngStep);
  const nodes = nodesOf(lattice);
  const outputs = readers.map(([field, read]) => ({
    field,
    read,
    data: emptySeries(times.length * nodes.length),
  }));
  let hasValue = false;
  const breathe = breather();
  for (const [node, place] of nodes.entries()) {
    await breathe();
    const isInArea = areas.some((area) => boxContains(area.grid.bounds, place.lat, place.lng));
    const nearest = nearestOf(points, place, reachDeg);
    // An area's forecast can end before that of a single place, which then gives the later hours.
    const candidates = [...(isInArea ? [place] : []), ...(nearest ? [nearest] : [])];
    for (const [i, time] of candidates.length > 0 ? times.entries() : []) {
      for (const candidate of candidates) {
        const weather = weatherAt(forecasts, candidate, time);
        const values = outputs.map(({ read }) => read(weather));
        if (values.includes(undefined)) continue;
        for (const [j, value] of values.entries())
          (outputs[j] as (typeof outputs)[number]).data[i * nodes.length + node] = value as number;
        hasValue = true;
        break;
      }
    }
  }
  return hasValue ? Object.fromEntries(outputs.map(({ field, data }) => [field, data])) : null;
}

/** The nearest point within reach; null without any. */
function nearestOf(points: readonly LatLng[], place: LatLng, reachDeg: number): LatLng | null {
  let nearest: LatLng | null = null;
  let nearestDeg: number = reachDeg;
  for (const point of points) {
    const degrees = Math.max(
      Math.abs(point.lat - place.lat),
      Math.abs(longitudeDifference(point.lng, place.lng)),
    );
    if (degrees > nearestDeg) continue;
    nearest = point;
    nearestDeg = degrees;
  }
  return nearest;
}
