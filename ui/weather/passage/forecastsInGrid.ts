import { boxContains, type LatLng, longitudeDifference } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { lastValueMs } from '../areas/forecastArea';
import { type LoadedWeather, type WeatherHere, weatherAt } from '../at/weatherAt';
import { WARNING_REACH_NM } from '../at/witnesses';
import { emptySeries, type Lattice, latticeOver, nodesOf } from './lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
  weatherGridTransferSummary,
} from './weatherGrid';

/** Reads a field from the result of `weatherAt`; undefined if it is unknown. */
type ReadField = (weather: WeatherHere) => number | null | undefined;
/** Fields that a place takes together from the forecasts, where the grid lacks the first one. */
type Group = readonly (readonly [WeatherField, ReadField])[];

const CURRENTS: Group = [
  ['currentVelocity', ({ current }) => current?.value.velocity],
  ['currentDirection', ({ current }) => current?.value.direction],
];
const OTHERS: readonly Group[] = [
  [
    ['windSpeed', ({ wind }) => wind?.value.speed],
    ['windDirection', ({ wind }) => wind?.value.direction],
  ],
  [['windGust', ({ wind }) => wind?.value.gust]],
  [['pressure', ({ pressure }) => pressure?.value]],
  [
    ['waveHeight', ({ sea }) => sea?.value.height],
    ['waveDirection', ({ sea }) => sea?.value.direction],
    ['wavePeriod', ({ sea }) => sea?.value.period],
  ],
  [
    ['windWaveHeight', ({ sea }) => sea?.value.windWaveHeight],
    ['windWaveDirection', ({ sea }) => sea?.value.windWaveDirection],
    ['windWavePeriod', ({ sea }) => sea?.value.windWavePeriod],
  ],
  [
    ['swellHeight', ({ sea }) => sea?.value.swellHeight],
    ['swellDirection', ({ sea }) => sea?.value.swellDirection],
    ['swellPeriod', ({ sea }) => sea?.value.swellPeriod],
  ],
];

/** Length of the marine service's forecast. */
const CURRENT_HOURS = (8 * DAY_MS) / HOUR_MS;
/** Maximum number of nodes in the grid of currents. They have a value for each hour, so a finer grid would be too large. */
const CURRENT_NODES = 1500;

/**
 * Adds what the grid of a GRIB file lacks from the cached forecasts, so that the router uses the same values as the views that
 * show the passage.
 */
export async function withCachedForecasts(
  grid: WeatherGrid,
  loadedWeather: LoadedWeather,
): Promise<WeatherGrid> {
  const { times, series, bounds } = grid;
  const startMs = Math.max(times[0] ?? 0, Math.floor((loadedWeather.warningsAtMs ?? 0) / HOUR_MS) * HOUR_MS);
  const hours = Math.min(CURRENT_HOURS, ((times.at(-1) ?? 0) - startMs) / HOUR_MS + 1);
  const summary: WeatherGridSummary = weatherGridTransferSummary(grid);
  summary.series = await filledSeries(loadedWeather, grid, times, series, OTHERS);
  const { windSpeed, windGust, waveHeight } = summary.series;
  if (windSpeed && windGust !== series.windGust)
    summary.series.windGust = windGust?.map((gust, i) => Math.max(gust, windSpeed[i] as number));
  if (waveHeight && waveHeight !== series.waveHeight)
    summary.seaEndMs = lastValueMs({ times, series: summary.series }, 'waveHeight');
  if (!series.currentVelocity && hours > 1) {
    let stepDeg = Math.max(grid.latStep, grid.lngStep);
    let lattice = latticeOver(bounds, stepDeg);
    while (lattice.rows * lattice.columns > CURRENT_NODES) {
      stepDeg *= 1.5;
      lattice = latticeOver(bounds, stepDeg);
    }
    // Hourly, since a tide can turn between two steps of a file.
    const byHour = Float64Array.from({ length: hours }, (_, hour) => startMs + hour * HOUR_MS);
    const currents = await filledSeries(loadedWeather, lattice, byHour, {}, [CURRENTS]);
    const timeRange = { startMs, endMs: byHour.at(-1) ?? startMs };
    if (currents.currentVelocity)
      summary.currents = { ...lattice, times: byHour, series: currents, timeRange };
  }
  return weatherGridFromSummary(summary);
}

/** Fills the gaps of a grid's series from the cached forecasts. Series without any gap that they can fill are returned as they are. */
async function filledSeries(
  loadedWeather: LoadedWeather,
  lattice: Lattice,
  times: Float64Array,
  series: WeatherGridSummary['series'],
  groups: readonly Group[],
): Promise<WeatherGridSummary['series']> {
  // Areas are reduced to these fields, since `weatherAt` would read every other field too at each node and hour.
  const wantedFields = [...groups.flat().map(([field]) => field), 'windSpeed', 'windDirection'] as const;
  const areas = loadedWeather.areas.map((area) => {
    const { series: all, ...summary } = weatherGridTransferSummary(area.grid);
    const wantedSeries = Object.fromEntries(wantedFields.map((field) => [field, all[field]]));
    return { ...area, grid: weatherGridFromSummary({ ...summary, series: wantedSeries }) };
  });
  const points = [...loadedWeather.points];
  const forecasts: LoadedWeather = { ...loadedWeather, file: null, areas, points };
  // A place at the edge of a forecast's usual reach is interpolated between four nodes. Some of them lie up to a step farther
  // out, so the reach is extended by a step.
  const reachDeg = WARNING_REACH_NM / 60 + Math.max(lattice.latStep, lattice.lngStep);
  const nodes = nodesOf(lattice);
  const filled: WeatherGridSummary['series'] = { ...series };
  /** The series to write to: a copy, since the original belongs to the given grid. */
  const writable = (field: WeatherField) => {
    if (!filled[field] || filled[field] === series[field])
      filled[field] = series[field]?.slice() ?? emptySeries(times.length * nodes.length);
    return filled[field];
  };
  const breathe = breather();
  for (const [node, place] of nodes.entries()) {
    await breathe();
    const isInArea = areas.some((area) => boxContains(area.grid.bounds, place.lat, place.lng));
    const nearest = nearestOf(points, place, reachDeg);
    // An area's forecast can end before that of a single place, which then gives the later hours.
    const candidates = [...(isInArea ? [place] : []), ...(nearest ? [nearest] : [])];
    for (const [i, time] of candidates.length > 0 ? times.entries() : []) {
      const index = i * nodes.length + node;
      const isGap = ([key]: Group) => key && Number.isNaN(filled[key[0]]?.[index] ?? Number.NaN);
      for (const candidate of candidates) {
        const gaps = groups.filter(isGap);
        if (gaps.length === 0) break;
        const weather = weatherAt(forecasts, candidate, time);
        for (const group of gaps) {
          if (group[0]?.[1](weather) == null) continue;
          for (const [field, read] of group) writable(field)[index] = read(weather) ?? Number.NaN;
        }
      }
    }
  }
  return filled;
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
