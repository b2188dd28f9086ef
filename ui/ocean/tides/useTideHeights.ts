import { create } from 'zustand';
import type { TideHeightGrid } from '../../../common/tideService';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { hourShown, useShown } from '../../core/session/useShown';
import { TIDE_STEP_MS } from './tideService';
import type { TideServiceState } from './useTideService';

/** Maximum of `offsetHours`, in both directions. */
export const MAX_OFFSET_HOURS = 12;

interface TideHeights {
  service: TideServiceState;
  /** Hours from the time shown on the chart to the time of the heights. */
  offsetHours: number;
  /** Whether the chart is zoomed out too far to show heights. */
  isTooFar: boolean;
  load: 'idle' | 'busy' | 'failed';
  /** The last grid that was loaded. It stays while a newer one loads. */
  grid: { heights: TideHeightGrid; stepDeg: number } | null;
}

const INITIAL: TideHeights = {
  service: 'undecided',
  offsetHours: 0,
  isTooFar: false,
  load: 'idle',
  grid: null,
};

/** State shared by the layer of tide heights and its legend. */
export const useTideHeights = create<TideHeights>()(() => INITIAL);

export const resetTideHeights = () => useTideHeights.setState(INITIAL);

export const stepTideHour = (hours: number) =>
  useTideHeights.setState(({ offsetHours }) => ({
    offsetHours: Math.max(-MAX_OFFSET_HOURS, Math.min(MAX_OFFSET_HOURS, offsetHours + hours)),
  }));

/**
 * The time that tides and currents are shown for: the hour that the chart shows. While the chart follows the clock and no
 * forecast file is in use, it is the current time, rounded down to ten minutes.
 */
export function useTideTime(): number {
  const now = useNow(TIDE_STEP_MS);
  const hour = useShown(hourShown);
  return useShown((s) => s.followsClock && !s.steps) ? now : hour;
}

/** The time that the heights are for: `useTideTime`, shifted by the legend's buttons. */
export function useTideMoment(): number {
  const offsetHours = useTideHeights((s) => s.offsetHours);
  return useTideTime() + offsetHours * HOUR_MS;
}
