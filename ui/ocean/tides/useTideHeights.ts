import { create } from 'zustand';
import type { TideHeightGrid } from '../../../common/tideService';
import { HOUR_MS } from '../../../common/utcTime';
import type { TideServiceState } from './useTideService';

export const FARTHEST_HOUR = 12;

interface TideHeights {
  service: TideServiceState;
  /** Hours from now to the moment that the heights are for. */
  offsetHours: number;
  /** Zoomed out too far for heights. */
  isTooFar: boolean;
  load: 'idle' | 'busy' | 'failed';
  /** The last one that came; stays while a newer one is on its way. */
  grid: { heights: TideHeightGrid; stepDeg: number } | null;
}

const AT_FIRST: TideHeights = {
  service: 'undecided',
  offsetHours: 0,
  isTooFar: false,
  load: 'idle',
  grid: null,
};

/** What the layer of heights and its panel share. */
export const useTideHeights = create<TideHeights>()(() => AT_FIRST);

export const forgetTideHeights = () => useTideHeights.setState(AT_FIRST);

export const stepTideHour = (hours: number) =>
  useTideHeights.setState(({ offsetHours }) => ({
    offsetHours: Math.max(-FARTHEST_HOUR, Math.min(FARTHEST_HOUR, offsetHours + hours)),
  }));

export const tideMoment = (nowMs: number, offsetHours: number) => nowMs + offsetHours * HOUR_MS;
