import { create } from 'zustand';
import type { TideHeightGrid } from '../../../common/tideService';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { hourShown, useShown } from '../../core/session/useShown';
import { TIDE_STEP_MS } from './tideService';
import type { TideServiceState } from './useTideService';

export const FARTHEST_HOUR = 12;

interface TideHeights {
  service: TideServiceState;
  /** Hours from the time of the chart to the moment that the heights are for. */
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

/** The time of the chart, and the present to ten minutes as long as no other one was chosen. */
export function useTideTime(): number {
  const now = useNow(TIDE_STEP_MS);
  const hour = useShown(hourShown);
  return useShown((s) => s.followsClock && !s.steps) ? now : hour;
}

/** The moment that the heights are for. */
export function useTideMoment(): number {
  const offsetHours = useTideHeights((s) => s.offsetHours);
  return useTideTime() + offsetHours * HOUR_MS;
}
