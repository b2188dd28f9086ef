import { type Climatology, climateAt } from '../../geo/climate/climatology';
import { completeSeries, emptySeries, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary, weatherGridTransferSummary } from './weatherGrid';

/** The grid with the month's usual currents, where and when its source knows none. */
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
    for (let at = node; at < size; at += zones.length) {
      if (!Number.isNaN(currentVelocity[at])) continue;
      currentVelocity[at] = zone.currentSpeed;
      currentDirection[at] = zone.currentDirection;
    }
  }
  const currents = { currentVelocity, currentDirection };
  await completeSeries(grid, grid.times, currents);
  const summary = weatherGridTransferSummary(grid);
  return weatherGridFromSummary({ ...summary, series: { ...summary.series, ...currents } });
}
