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

/** Metres of water below the keel that a boat wants in a harbour. */
export const TIDE_SAFETY_MARGIN_M = 0.5;
/** The tide is told for so long before and after the boat is there. */
export const AROUND_MS = 12 * HOUR_MS;

/** Where the passage begins or ends, and when the boat is there. */
export interface PassageEnd extends LatLng {
  isArrival: boolean;
  name: string;
  timeMs: number;
}

export interface TideAtEnd {
  turns: TideTurn[];
  heightThenM: number | null;
  /** When the tide stands above the keel and its margin; null where heights don't count from chart datum. */
  windows: TideWindow[] | null;
}

export function tideAtEnd(tide: TidePrediction, timeMs: number, keelM: number): TideAtEnd {
  const heights = heightsOf(tide);
  return {
    turns: tideTurns(heights),
    heightThenM: tideHeightAt(heights, timeMs),
    windows: isChartDatum(tide.station?.datum) ? tideAbove(heights, keelM + TIDE_SAFETY_MARGIN_M) : null,
  };
}
