import type { LatLng } from '../../common/sphere';
import type { TidePrediction } from '../../common/tideService';
import { HOUR_MS } from '../../common/utcTime';
import {
  type HeightRange,
  heightRangeAt,
  heightsForKeel,
  type TideRange,
  tideRange,
} from '../ocean/tides/tideRange';
import { isChartDatum, type TideWindow, tideAbove } from '../ocean/tides/tideTurns';

/** Water that should remain below the keel in a harbour. */
export const TIDE_SAFETY_MARGIN_M = 0.5;
/** Period for which the tide is shown before and after the boat's departure or arrival. */
export const AROUND_MS = 12 * HOUR_MS;

/** The start or the end of the passage, with the time when the boat is there. */
export interface PassageEnd extends LatLng {
  isArrival: boolean;
  name: string;
  timeMs: number;
}

/** The tide at the start or the end of the passage, around the time when the boat is there. */
export interface TideAtEnd {
  /** High and low waters. */
  turns: TideRange['turns'];
  /** Height when the boat is there; null beyond the prediction, and where no gauge tells it. */
  height: HeightRange | null;
  /**
   * Times when the tide is certainly higher than the keel's depth plus a margin. "unsure" if there are none, but there may be at
   * the highest of the gauges. "unknown" where the gauges don't tell the heights, as up a river. "tideless" where the tide makes
   * no difference to the keel, as in the Mediterranean.
   */
  windows: TideWindow[] | 'unsure' | 'unknown' | 'tideless';
  /** Whether the heights can be added to charted depths. If not, there are no `windows` either. */
  isAboveChartDatum: boolean;
}

/** A tide that rises less than this within a day is hardly more than the waves. */
const MIN_TIDE_M = 0.3;

function windowsAbove(range: TideRange, levelM: number): TideAtEnd['windows'] {
  const heightsM = range.highest.map(({ heightM }) => heightM);
  if (Math.max(...heightsM) - Math.min(...heightsM) < MIN_TIDE_M) return 'tideless';
  const windows = tideAbove(heightsForKeel(range), levelM);
  return windows.length === 0 && tideAbove(range.highest, levelM).length > 0 ? 'unsure' : windows;
}

/** The tide's turns, height and windows around the time when the boat is there. */
export function tideAtEnd(tide: TidePrediction, timeMs: number, keelM: number): TideAtEnd {
  const range = tideRange(tide);
  const isAboveChartDatum = isChartDatum(tide.station?.datum);
  const isKnown = isAboveChartDatum && !tide.is_out_of_range;
  return {
    turns: range.turns,
    height: tide.is_out_of_range ? null : heightRangeAt(range, timeMs),
    windows: isKnown ? windowsAbove(range, keelM + TIDE_SAFETY_MARGIN_M) : 'unknown',
    isAboveChartDatum,
  };
}
