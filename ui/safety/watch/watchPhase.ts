import * as v from 'valibot';

const optionalSeconds = (fallback: number) =>
  v.optional(v.fallback(v.pipe(v.number(), v.minValue(0)), fallback), fallback);

export const INTERVAL_RANGE_MINUTES = { min: 1, max: 60, step: 1 };

/** Settings of the watch timer. It gives the alarm when the watchkeeper doesn't check in. */
export const WatchkeepingSettings = v.object({
  /** Time between two check-ins. */
  intervalMinutes: v.optional(
    v.fallback(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(60)), 10),
    10,
  ),
  /** Duration of the soft beep. */
  preAlarmSec: optionalSeconds(30),
  /** Duration of the loud alarm, before the man-overboard alarm is raised. */
  autoMobAfterSec: optionalSeconds(60),
  /** Whether the man-overboard alarm is raised after the loud alarm. */
  autoMobOnTimeout: v.optional(v.fallback(v.boolean(), true), true),
});
export type WatchkeepingSettings = v.InferOutput<typeof WatchkeepingSettings>;
export const WATCHKEEPING_DEFAULTS = v.parse(WatchkeepingSettings, {});

/**
 * Armed until a check-in is due. Then come "prealarm" with the soft beep, "alarm" with the loud one, and "triggered" with the
 * man-overboard alarm.
 */
export type WatchPhase = 'idle' | 'armed' | 'prealarm' | 'alarm' | 'triggered';

/** The state of the watch timer. */
export interface WatchState {
  phase: WatchPhase;
  /** Time until the next check-in is due; 0 once it is. */
  secondsRemaining: number;
  /** Time since the check-in was due; 0 before that. */
  secondsOverdue: number;
}

/** When the next check-in is due, after one at `checkedInMs`. */
export const nextDueMs = (checkedInMs: number, { intervalMinutes }: WatchkeepingSettings) =>
  checkedInMs + intervalMinutes * 60_000;

/**
 * The timer's state at `nowMs`, for a check-in that is due at `dueMs`. `hasFired` is true if the man-overboard alarm was
 * already raised for this check-in.
 */
export function watchStateAt(
  { preAlarmSec, autoMobAfterSec, autoMobOnTimeout }: WatchkeepingSettings,
  dueMs: number,
  hasFired: boolean,
  nowMs: number,
): WatchState {
  const overdueSec = Math.floor((nowMs - dueMs) / 1000);
  if (overdueSec < 0) return { phase: 'armed', secondsRemaining: -overdueSec, secondsOverdue: 0 };
  const phase = (): WatchPhase => {
    if (hasFired) return 'triggered';
    if (overdueSec < preAlarmSec) return 'prealarm';
    return overdueSec < preAlarmSec + autoMobAfterSec || !autoMobOnTimeout ? 'alarm' : 'triggered';
  };
  return { phase: phase(), secondsRemaining: 0, secondsOverdue: overdueSec };
}
