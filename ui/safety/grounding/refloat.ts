import type { TideHeight } from '../../ocean/tides/tideTurns';
import { tideCrossings, tideHeightAt, tideTurns } from '../../ocean/tides/tideTurns';

/** When the tide lifts a boat that is aground. Times in epoch milliseconds. */
export interface RefloatPlan {
  currentHeightM: number;
  requiredHeightM: number;
  /** From when on the tide is high enough, and until when. Null when the series doesn't say. */
  refloatAt: number | null;
  windowEndAt: number | null;
  nextHighTide: TideHeight | null;
  isRising: boolean;
}

const SAME_MOMENT_MS = 1000;

/**
 * The boat floats where it stopped once the tide stands as high as it did then, and a margin higher. `heights` begin
 * before it stopped. Null when they don't tell how high the tide stood then, or stands now.
 */
export function refloatPlan(
  heights: readonly TideHeight[],
  stoppedAt: number,
  marginM: number,
  now: number,
): RefloatPlan | null {
  const stoppedHeightM = tideHeightAt(heights, stoppedAt);
  const currentHeightM = tideHeightAt(heights, now);
  if (stoppedHeightM === null || currentHeightM === null) return null;
  const requiredHeightM = stoppedHeightM + marginM;
  const since = tideCrossings(heights, requiredHeightM).filter(
    ({ timeMs }) => timeMs > stoppedAt - SAME_MOMENT_MS,
  );
  const end = since.find(({ timeMs, rises }) => !rises && timeMs > now);
  // The last rise before that end: earlier ones belong to tides that have gone by.
  const rise = since.findLast(({ timeMs, rises }) => rises && (!end || timeMs < end.timeMs));
  const turns = tideTurns(heights).filter(({ timeMs }) => timeMs > now);
  const nextHighTide = turns.find(({ isHigh }) => isHigh) ?? null;
  return {
    currentHeightM,
    requiredHeightM,
    refloatAt: rise?.timeMs ?? null,
    windowEndAt: end?.timeMs ?? null,
    nextHighTide,
    isRising: turns[0] ? turns[0].isHigh : (heights.at(-1)?.heightM ?? 0) > currentHeightM,
  };
}
