import * as v from 'valibot';

const seconds = (fallback: number) =>
  v.optional(v.fallback(v.pipe(v.number(), v.minValue(0)), fallback), fallback);
const flag = (fallback: boolean) => v.optional(v.fallback(v.boolean(), fallback), fallback);

export const INTERVAL_MIN = { min: 1, max: 60, step: 1 };

export const WatchkeepingSettings = v.object({
  /** Time between two check-ins. */
  intervalMinutes: v.optional(
    v.fallback(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(60)), 10),
    10,
  ),
  /** How long the soft beep lasts, and after it the loud alarm. */
  preAlarmSec: seconds(30),
  autoMobAfterSec: seconds(60),
  /** The timer is armed. */
  enabled: flag(false),
  /** After the loud alarm the man-overboard alarm is given. */
  autoMobOnTimeout: flag(true),
});
export type WatchkeepingSettings = v.InferOutput<typeof WatchkeepingSettings>;
export const WATCHKEEPING_DEFAULTS = v.parse(WatchkeepingSettings, {});

/** Armed until a check-in is due; then the soft beep, the loud alarm, and at last the man-overboard alarm. */
export type WatchPhase = 'idle' | 'armed' | 'prealarm' | 'alarm' | 'triggered';

/** The state of the watch timer. */
export interface WatchState {
  phase: WatchPhase;
  /** Until the next check-in is due, and since it was. */
  secondsRemaining: number;
  secondsOverdue: number;
}

export const nextDueMs = (checkedInMs: number, { intervalMinutes }: WatchkeepingSettings) =>
  checkedInMs + intervalMinutes * 60_000;

/**
 * The timer's state at the time `now`, with a check-in due at `dueMs`. `hasFired`: the man-overboard alarm was already
 * given for it.
 */
export function watchStateAt(
  { preAlarmSec, autoMobAfterSec, autoMobOnTimeout }: WatchkeepingSettings,
  dueMs: number,
  hasFired: boolean,
  now: number,
): WatchState {
  const overdueSec = Math.floor((now - dueMs) / 1000);
  if (overdueSec < 0) return { phase: 'armed', secondsRemaining: -overdueSec, secondsOverdue: 0 };
  const phase = (): WatchPhase => {
    if (hasFired) return 'triggered';
    if (overdueSec < preAlarmSec) return 'prealarm';
    return overdueSec < preAlarmSec + autoMobAfterSec || !autoMobOnTimeout ? 'alarm' : 'triggered';
  };
  return { phase: phase(), secondsRemaining: 0, secondsOverdue: overdueSec };
}
