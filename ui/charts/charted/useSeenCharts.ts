import { create } from 'zustand';
import type { Charted } from './chartedAt';

interface SeenCharts {
  /** Whether the view has waters of which nothing is known. */
  isHatched: boolean;
  /** Of the charts in the view the one that is enlarged most, with its name or scale. */
  largest: Charted | null;
}

export const NOTHING_SEEN: SeenCharts = { isHatched: false, largest: null };

/** What `UnknownWaters` has found out about the view. */
export const useSeenCharts = create<SeenCharts>()(() => NOTHING_SEEN);
