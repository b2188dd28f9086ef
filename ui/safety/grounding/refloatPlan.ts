import type { TideHeight } from '../../ocean/tides/tideTurns';
import { tideCrossings, tideHeightAt, tideTurns } from '../../ocean/tides/tideTurns';

/** When the tide lifts a boat that is aground. */
export interface RefloatPlan {
  currentHeightM: number;
  requiredHeightM: number;
  /** When the tide becomes high enough, in epoch milliseconds; null if that is beyond the forecast. */
  refloatAt: number | null;
  /** When the tide is no longer high enough, in epoch milliseconds; null if that is beyond the forecast. */
  windowEndAt: number | null;
  nextHighTide: TideHeight | null;
  isRising: boolean;
}

/**
 * Tolerance for rounding errors: a boat that stops on a rising tide, with a margin of 0, floats at that very moment.
 */
const ROUNDING_MS = 1000;

/**
 * Works out when the boat floats again: once the tide is `marginM` higher than when the boat stopped. `heights` is the
 * tide's forecast. Returns null if that lacks the height at the stop or now.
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
  const crossingsSinceStop = tideCrossings(heights, requiredHeightM).filter(
    ({ timeMs }) => timeMs > stoppedAt - ROUNDING_MS,
  );
  const end = crossingsSinceStop.find(({ timeMs, rises }) => !rises && timeMs > now);
  // The last rise before that end: earlier ones belong to past tides.
  const rise = crossingsSinceStop.findLast(({ timeMs, rises }) => rises && (!end || timeMs < end.timeMs));
  const comingTurns = tideTurns(heights).filter(({ timeMs }) => timeMs > now);
  const nextHighTide = comingTurns.find(({ isHigh }) => isHigh) ?? null;
  return {
    currentHeightM,
    requiredHeightM,
    refloatAt: rise?.timeMs ?? null,
    windowEndAt: end?.timeMs ?? null,
    nextHighTide,
    isRising: comingTurns[0] ? comingTurns[0].isHigh : (heights.at(-1)?.heightM ?? 0) > currentHeightM,
  };
}

/**
 * The plan for a place between several gauges: that of the nearest one, which `curves` begins with. If the tide floats the boat at
 * some of them only, it has the times of one of these, and isn't certain. Null without a plan at the nearest gauge.
 */
export function refloatPlanBetween(
  curves: readonly (readonly TideHeight[])[],
  stoppedAt: number,
  marginM: number,
  now: number,
): (RefloatPlan & { isCertain: boolean }) | null {
  const [nearest, ...others] = curves.map((heights) => refloatPlan(heights, stoppedAt, marginM, now));
  if (!nearest) return null;
  const plans = [nearest, ...others.flatMap((plan) => plan ?? [])];
  const { refloatAt, windowEndAt } = plans.find((plan) => plan.refloatAt !== null) ?? nearest;
  return { ...nearest, refloatAt, windowEndAt, isCertain: plans.every((plan) => plan.refloatAt !== null) };
}
