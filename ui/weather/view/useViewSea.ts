import { create } from 'zustand';
import type { ForecastArea } from '../areas/forecastArea';
import { nodesOf } from '../passage/lattice';
import { type FetchView, fetchViewSea } from './viewForecast';

/** The last currents and sea levels that a layer had fetched over the chart: they serve whoever asks for the weather. */
export const useViewSea = create<{ area: ForecastArea | null }>()(() => ({ area: null }));

export const fetchViewSeaForAll: FetchView = async (lattice, signal) => {
  const found = await fetchViewSea(lattice, signal);
  const { grid, fetchedAt, problem } = found;
  const atSea = nodesOf(lattice).map((_, node) => node);
  useViewSea.setState({ area: { box: lattice.bounds, grid, atSea, fetchedAt, seaProblem: problem } });
  return found;
};
