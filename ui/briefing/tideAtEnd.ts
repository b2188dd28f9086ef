import type { LatLng } from '../../common/sphere';
import type { TidePrediction } from '../../common/tideService';
import { HOUR_MS } from '../../common/utcTime';
import { heightsOf } from '../ocean/tides/tideService';
import {
  isChartDatum,
  type TideTurn,
  type TideWindow,
  tideAbove,
  tideHeightAt,
  tideTurns,
} from '../ocean/tides/tideTurns';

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
  turns: TideTurn[];
  /** Height when the boat is there; null beyond the prediction. */
  heightM: number | null;
  /** Times when the tide is higher than the keel's depth plus a margin; null where heights aren't relative to chart datum. */
  windows: TideWindow[] | null;
}

/** The tide's turns, height and windows around the time when the boat is there. */
export function tideAtEnd(tide: TidePrediction, timeMs: number, keelM: number): TideAtEnd {
  const heights = heightsOf(tide);
  return {
    turns: tideTurns(heights),
    heightM: tideHeightAt(heights, timeMs),
    windows: isChartDatum(tide.station?.datum) ? tideAbove(heights, keelM + TIDE_SAFETY_MARGIN_M) : null,
  };
}
