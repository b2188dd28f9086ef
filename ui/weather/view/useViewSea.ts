import { create } from 'zustand';
import type { ForecastArea } from '../areas/forecastArea';
import { nodesOf } from '../passage/lattice';
import { type FetchView, fetchViewSea } from './viewForecast';

/** The currents and sea levels last fetched for the chart. `weatherAt` reads them too. */
export const useViewSea = create<{ area: ForecastArea | null }>()(() => ({ area: null }));

/** Fetches the currents and sea levels for the visible chart as `fetchViewSea` does, and publishes them in `useViewSea`. */
export const fetchViewSeaForAll: FetchView = async (lattice, signal) => {
  const seaForecast = await fetchViewSea(lattice, signal);
  const { grid, fetchedAt, problem } = seaForecast;
  const atSea = nodesOf(lattice).map((_, node) => node);
  useViewSea.setState({ area: { box: lattice.bounds, grid, atSea, fetchedAt, seaProblem: problem } });
  return seaForecast;
};
