import { boxContains, type LatLng, longitudeDifference } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { POINT_REACH_DEG, type WeatherHere, type WeatherOnHand, weatherAt } from '../at/weatherAt';
import { emptySeries, type Lattice, latticeOver, nodesOf } from './lattice';
import {
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
  weatherGridTransferSummary,
} from './weatherGrid';

type ReadField = (here: WeatherHere) => number | undefined;

const PRESSURE = { pressure: ({ pressure }) => pressure?.value } satisfies Record<string, ReadField>;
const CURRENTS = {
  currentVelocity: ({ current }) => current?.value.velocity,
  currentDirection: ({ current }) => current?.value.direction,
} satisfies Record<string, ReadField>;

/** The marine service's forecast is no longer. */
const CURRENT_HOURS = (8 * DAY_MS) / HOUR_MS;
/** Currents are told by the hour, so at fewer places. */
const CURRENT_NODES = 1500;

/**
 * A file's grid with the currents and the pressure of the forecasts on hand, if the file tells none: as they are told
 * wherever else this passage is shown.
 */
export async function withForecastsOnHand(grid: WeatherGrid, onHand: WeatherOnHand): Promise<WeatherGrid> {
  const { times, series, bounds } = grid;
  const startMs = Math.max(times[0] ?? 0, Math.floor((onHand.judgedAtMs ?? 0) / HOUR_MS) * HOUR_MS);
  const hours = Math.min(CURRENT_HOURS, ((times.at(-1) ?? 0) - startMs) / HOUR_MS + 1);
  const summary: WeatherGridSummary = weatherGridTransferSummary(grid);
  if (!series.pressure) summary.series = { ...series, ...(await seriesFrom(onHand, grid, times, PRESSURE)) };
  if (!series.currentVelocity && hours > 1) {
    let stepDeg = Math.max(grid.latStep, grid.lngStep);
    let lattice = latticeOver(bounds, stepDeg);
    while (lattice.rows * lattice.columns > CURRENT_NODES) {
      stepDeg *= 1.5;
      lattice = latticeOver(bounds, stepDeg);
    }
    // A tide turns between two steps of a file.
    const byHour = Float64Array.from({ length: hours }, (_, hour) => startMs + hour * HOUR_MS);
    const currents = await seriesFrom(onHand, lattice, byHour, CURRENTS);
    const timeRange = { startMs, endMs: byHour.at(-1) ?? startMs };
    if (currents) summary.currents = { ...lattice, times: byHour, series: currents, timeRange };
  }
  return weatherGridFromSummary(summary);
}

/** What forecasts tell at the nodes of a lattice; null where they tell nothing. */
async function seriesFrom(
  onHand: WeatherOnHand,
  lattice: Lattice,
  times: Float64Array,
  fields: Partial<Record<WeatherField, ReadField>>,
): Promise<WeatherGridSummary['series'] | null> {
  const readers = Object.entries(fields) as [WeatherField, ReadField][];
  // Of an area only these: the others would be read at each node and hour for nothing.
  const areas = onHand.areas.map((area) => {
    const { series, ...summary } = weatherGridTransferSummary(area.grid);
    const some = Object.fromEntries(readers.map(([field]) => [field, series[field]]));
    return { ...area, grid: weatherGridFromSummary({ ...summary, series: some }) };
  });
  const points = [...onHand.points];
  const forecasts: WeatherOnHand = { ...onHand, file: null, climatology: null, areas, points };
  // A place on the way lies between nodes that can be farther from a forecast than it reaches itself.
  const reachDeg = POINT_REACH_DEG + Math.max(lattice.latStep, lattice.lngStep);
  const nodes = nodesOf(lattice);
  const found = readers.map(([field, read]) => ({
    field,
    read,
    data: emptySeries(times.length * nodes.length),
  }));
  let isKnown = false;
  const breathe = breather();
  for (const [node, place] of nodes.entries()) {
    await breathe();
    const isInArea = areas.some((area) => boxContains(area.grid.bounds, place.lat, place.lng));
    const nearest = nearestOf(points, place, reachDeg);
    // An area can tell of one day alone.
    const askedPlaces = [...(isInArea ? [place] : []), ...(nearest ? [nearest] : [])];
    for (const [i, time] of askedPlaces.length > 0 ? times.entries() : []) {
      for (const asked of askedPlaces) {
        const here = weatherAt(forecasts, asked, time);
        const values = found.map(({ read }) => read(here));
        if (values.includes(undefined)) continue;
        for (const [j, value] of values.entries())
          (found[j] as (typeof found)[number]).data[i * nodes.length + node] = value as number;
        isKnown = true;
        break;
      }
    }
  }
  return isKnown ? Object.fromEntries(found.map(({ field, data }) => [field, data])) : null;
}

function nearestOf(points: readonly LatLng[], place: LatLng, reachDeg: number): LatLng | null {
  let [nearest, nearestDeg]: [LatLng | null, number] = [null, reachDeg];
  for (const point of points) {
    const degrees = Math.max(
      Math.abs(point.lat - place.lat),
      Math.abs(longitudeDifference(point.lng, place.lng)),
    );
    if (degrees <= nearestDeg) [nearest, nearestDeg] = [point, degrees];
  }
  return nearest;
}
