import { type Climatology, climateAt } from '../../geo/climate/climatology';
import { completeSeries, emptySeries, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary, weatherGridTransferSummary } from './weatherGrid';

/** Fills unknown currents of a grid with the mean currents of the month from the climatology. */
export async function withClimateCurrents(
  grid: WeatherGrid,
  climatology: Climatology,
  month: number,
): Promise<WeatherGrid> {
  const zones = nodesOf(grid).map(({ lat, lng }) => climateAt(climatology, lat, lng, month));
  const size = grid.times.length * zones.length;
  const currentVelocity = grid.series.currentVelocity?.slice() ?? emptySeries(size);
  const currentDirection = grid.series.currentDirection?.slice() ?? emptySeries(size);
  for (const [node, zone] of zones.entries()) {
    if (!zone) continue;
    for (let index = node; index < size; index += zones.length) {
      if (!Number.isNaN(currentVelocity[index])) continue;
      currentVelocity[index] = zone.currentSpeed;
      currentDirection[index] = zone.currentDirection;
    }
  }
  const currents = { currentVelocity, currentDirection };
  await completeSeries(grid, grid.times, currents);
  const summary = weatherGridTransferSummary(grid);
  return weatherGridFromSummary({ ...summary, series: { ...summary.series, ...currents } });
}
