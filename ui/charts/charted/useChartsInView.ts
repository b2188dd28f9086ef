import { create } from 'zustand';
import type { Charted } from './chartedAt';

interface ChartsInView {
  /** Whether the view has waters that are hatched because no chart covers them. */
  isHatched: boolean;
  /** The chart in the view that is enlarged most. */
  mostEnlarged: Charted | null;
}

export const NO_CHARTS_IN_VIEW: ChartsInView = { isHatched: false, mostEnlarged: null };

/** The state of the charts in the view. `UnknownWaters` updates it. */
export const useChartsInView = create<ChartsInView>()(() => NO_CHARTS_IN_VIEW);
