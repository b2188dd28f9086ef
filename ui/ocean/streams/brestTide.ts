import { createTidePredictor } from '@neaps/tide-predictor';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import brest from '../../../data/brestTide.json' with { type: 'json' };

/** One tide at Brest, from a high water to the next. */
export interface BrestTide {
  highMs: number;
  nextHighMs: number;
  rangeM: number;
}

const predictor = createTidePredictor([...brest.constituents]);
/** Margin around a day, so that tides that begin before it or end after it are complete. */
const MARGIN_MS = 14 * HOUR_MS;

function tidesAround(fromMs: number, toMs: number): BrestTide[] {
  const turns = predictor.getExtremesPrediction({
    start: new Date(fromMs - MARGIN_MS),
    end: new Date(toMs + MARGIN_MS),
  });
  return turns.flatMap((high, i) => {
    const low = turns[i + 1];
    const next = turns[i + 2];
    if (!high.high || !low || !next) return [];
    const rangeM = (high.level + next.level) / 2 - low.level;
    return [{ highMs: high.time.getTime(), nextHighMs: next.time.getTime(), rangeM }];
  });
}

/** Cache of the tides by the beginning of their UTC day. */
const tidesByDay = new Map<number, BrestTide[]>();

/** The tide at Brest at a time. The streams of the French coasts follow it. */
export function brestTideAt(timeMs: number): BrestTide {
  const dayMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  const tides = tidesByDay.get(dayMs) ?? tidesAround(dayMs, dayMs + DAY_MS);
  tidesByDay.set(dayMs, tides);
  const tide = tides.find(({ highMs, nextHighMs }) => highMs <= timeMs && timeMs < nextHighMs);
  if (!tide) throw new Error(`No tide at Brest for ${timeMs}`);
  return tide;
}
