import { createTidePredictor } from '@neaps/tide-predictor';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import brest from '../../../data/brestTide.json' with { type: 'json' };

/** From one high water at Brest to the next. */
export interface BrestTide {
  highMs: number;
  nextHighMs: number;
  /** Metres between its high and low water. */
  rangeM: number;
}

const predictor = createTidePredictor([...brest.constituents]);
/** A tide that is under way at the beginning or the end of a day has begun and will end within this. */
const AROUND_MS = 14 * HOUR_MS;

function tidesAround(fromMs: number, toMs: number): BrestTide[] {
  const turns = predictor.getExtremesPrediction({
    start: new Date(fromMs - AROUND_MS),
    end: new Date(toMs + AROUND_MS),
  });
  return turns.flatMap((high, i) => {
    const [low, next] = [turns[i + 1], turns[i + 2]];
    if (!high.high || !low || !next) return [];
    const rangeM = (high.level + next.level) / 2 - low.level;
    return [{ highMs: high.time.getTime(), nextHighMs: next.time.getTime(), rangeM }];
  });
}

const days = new Map<number, BrestTide[]>();

/** The tide that runs at Brest at a moment, which the streams of the French coasts follow. */
export function brestTideAt(timeMs: number): BrestTide {
  const dayMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  const tides = days.get(dayMs) ?? tidesAround(dayMs, dayMs + DAY_MS);
  days.set(dayMs, tides);
  const tide = tides.find(({ highMs, nextHighMs }) => highMs <= timeMs && timeMs < nextHighMs);
  if (!tide) throw new Error(`No tide at Brest for ${timeMs}`);
  return tide;
}
