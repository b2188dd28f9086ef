/*
 * Puts the usual currents of each step's month into the gaps of copied current series, spreads
 * them to nodes by the coast, and builds a new grid from these and the rest of the given grid's
 * summary.
 */
import { type Climatology, usualCurrentAt } from '../../geo/climate/climatology';
import { completeSeries, emptySeries, nodesOf } from './lattice';
import { type WeatherGrid, weatherGridFromSummary, weatherGridTransferSummary } from './weatherGrid';

/** Fills unknown currents of a grid with the typical ones of the month. */
export async function withClimateCurrents(grid: WeatherGrid, climatology: Climatology): Promise<WeatherGrid> {
  const nodes = nodesOf(grid);
  const size = grid.times.length * nodes.length;
  // Copies, because the loop and `completeSeries` write in place and the given grid must keep its
  // own values.
  const currentVelocity = grid.series.currentVelocity?.slice() ?? emptySeries(size);
  const currentDirection = grid.series.currentDirection?.slice() ?? emptySeries(size);
  const currentsOfMonths = new Map<number, ReturnType<typeof usualCurrentAt>[]>();
  for (const [i, time] of grid.times.entries()) {
    const month = new Date(time).getUTCMonth();
    // Looked up once per UTC month, at its first time step, and reused for the later ones.
    const usual = currentsOfMonths.get(month) ?? nodes.map((node) => usualCurrentAt(climatology, node, time));
    currentsOfMonths.set(month, usual);
    for (const [node, current] of usual.entries()) {
      // Values lie step by step: with 6 nodes, node 3 of step 2 is at 2 * 6 + 3 = 15.
      const index = i * nodes.length + node;
      // A missing velocity decides for both fields, so speed and direction come from the same
      // source.
      if (!current || !Number.isNaN(currentVelocity[index])) continue;
      currentVelocity[index] = current.velocity;
      currentDirection[index] = current.direction;
    }
  }
  const currents = { currentVelocity, currentDirection };
  await completeSeries(grid, grid.times, currents); // nodes ashore get the currents from off the coast
  const summary = weatherGridTransferSummary(grid);
  return weatherGridFromSummary({ ...summary, series: { ...summary.series, ...currents } });
}
