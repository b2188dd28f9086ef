import { boxContains, type LatLng, longitudeDifference } from '../../../common/sphere';
import { breather } from '../../core/breather';
import { POINT_REACH_DEG, type WeatherOnHand, weatherAt } from '../at/weatherAt';
import { emptySeries, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary, weatherGridTransferSummary } from './weatherGrid';

const FIELDS = ['currentVelocity', 'currentDirection', 'pressure'] as const;

/** Of a whole area only these fields: the others would be read at each node and hour for nothing. */
function ofFields(grid: WeatherGrid): WeatherGrid {
  const { series, ...summary } = weatherGridTransferSummary(grid);
  const some = Object.fromEntries(FIELDS.map((field) => [field, series[field]]));
  return weatherGridFromSummary({ ...summary, series: some });
}

const degreesApart = (a: LatLng, b: LatLng) =>
  Math.max(Math.abs(a.lat - b.lat), Math.abs(longitudeDifference(a.lng, b.lng)));

/**
 * A file's grid with the currents and the pressure of the forecasts on hand, where and when the file tells none: as they
 * are told wherever else this passage is shown.
 */
export async function withForecastsOnHand(grid: WeatherGrid, onHand: WeatherOnHand): Promise<WeatherGrid> {
  const { times, series, latStep, lngStep } = grid;
  const areas = onHand.areas.map((area) => ({ ...area, grid: ofFields(area.grid) }));
  const points = [...onHand.points];
  if (areas.length + points.length === 0) return grid;
  const forecasts: WeatherOnHand = { ...onHand, file: null, climatology: null, areas, points };
  const nodes = nodesOf(grid);
  const [velocity, direction, pressure] = FIELDS.map(
    (field) => series[field]?.slice() ?? emptySeries(times.length * nodes.length),
  ) as [Float32Array, Float32Array, Float32Array];
  // A place on the way lies between nodes that can be farther from a forecast than it reaches itself.
  const reachDeg = POINT_REACH_DEG + Math.max(latStep, lngStep);
  const breathe = breather();
  for (const [node, place] of nodes.entries()) {
    await breathe();
    const isInArea = areas.some((area) => boxContains(area.grid.bounds, place.lat, place.lng));
    const nearest = isInArea ? place : nearestOf(points, place, reachDeg);
    if (!nearest) continue;
    for (const [i, time] of times.entries()) {
      const at = i * nodes.length + node;
      const lacksCurrent = Number.isNaN(velocity[at]);
      if (!lacksCurrent && !Number.isNaN(pressure[at])) continue;
      const known = weatherAt(forecasts, nearest, time);
      if (lacksCurrent && known.current) {
        velocity[at] = known.current.value.velocity;
        direction[at] = known.current.value.direction;
      }
      if (Number.isNaN(pressure[at])) pressure[at] = known.pressure?.value ?? Number.NaN;
    }
  }
  const added = { currentVelocity: velocity, currentDirection: direction, pressure };
  return weatherGridFromSummary({ ...weatherGridTransferSummary(grid), series: { ...series, ...added } });
}

function nearestOf(points: readonly LatLng[], place: LatLng, reachDeg: number): LatLng | null {
  let [nearest, nearestDeg]: [LatLng | null, number] = [null, reachDeg];
  for (const point of points) {
    const degrees = degreesApart(point, place);
    if (degrees <= nearestDeg) [nearest, nearestDeg] = [point, degrees];
  }
  return nearest;
}
