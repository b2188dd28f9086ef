import { type Climatology, climateAt } from '../../geo/climate/climatology';
import { completeSeries, emptySeries, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary, weatherGridTransferSummary } from './weatherGrid';

/** Fills unknown currents of a grid with the mean currents of the month from the climatology. */
export async function withClimateCurrents(
  grid: WeatherGrid,
  climatology: Climatology,
  month: number,
): Promise<WeatherGrid> {
  const climates = nodesOf(grid).map(({ lat, lng }) => climateAt(climatology, lat, lng, month));
  const size = grid.times.length * climates.length;
  const currentVelocity = grid.series.currentVelocity?.slice() ?? emptySeries(size);
  const currentDirection = grid.series.currentDirection?.slice() ?? emptySeries(size);
  for (const [node, climate] of climates.entries()) {
    if (!climate) continue;
    for (let index = node; index < size; index += climates.length) {
      if (!Number.isNaN(currentVelocity[index])) continue;
      currentVelocity[index] = climate.currentSpeed;
      currentDirection[index] = climate.currentDirection;
    }
  }
  const currents = { currentVelocity, currentDirection };
  await completeSeries(grid, grid.times, currents); // nodes ashore get the currents from off the coast
  const summary = weatherGridTransferSummary(grid);
  return weatherGridFromSummary({ ...summary, series: { ...summary.series, ...currents } });
}
