import { type Climatology, climateAt } from '../../geo/climate/climatology';
import { completeSeries, emptySeries, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary, weatherGridTransferSummary } from './weatherGrid';

/** The grid with the month's usual currents, where its source knows none. */
export async function withClimateCurrents(
  grid: WeatherGrid,
  climatology: Climatology,
  month: number,
): Promise<WeatherGrid> {
  if (grid.series.currentVelocity) return grid;
  const zones = nodesOf(grid).map(({ lat, lng }) => climateAt(climatology, lat, lng, month));
  const currentVelocity = emptySeries(grid.times.length * zones.length);
  const currentDirection = emptySeries(grid.times.length * zones.length);
  for (const [node, zone] of zones.entries()) {
    if (!zone) continue;
    for (let at = node; at < currentVelocity.length; at += zones.length) {
      currentVelocity[at] = zone.currentSpeed;
      currentDirection[at] = zone.currentDirection;
    }
  }
  const currents = { currentVelocity, currentDirection };
  await completeSeries(grid, grid.times, currents);
  const summary = weatherGridTransferSummary(grid);
  return weatherGridFromSummary({ ...summary, series: { ...summary.series, ...currents } });
}
