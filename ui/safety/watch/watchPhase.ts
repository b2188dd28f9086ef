import * as v from 'valibot';

const seconds = (usual: number) => v.optional(v.fallback(v.pipe(v.number(), v.minValue(0)), usual), usual);
const flag = (usual: boolean) => v.optional(v.fallback(v.boolean(), usual), usual);

export const INTERVAL_MIN = { min: 1, max: 60, step: 1 };

export const WatchkeepingSettings = v.object({
  /** Between two check-ins. */
  intervalMinutes: v.optional(
    v.fallback(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(60)), 10),
    10,
  ),
  /** How long the soft beep lasts, and then the loud alarm. */
  preAlarmSec: seconds(30),
  autoMobAfterSec: seconds(60),
  /** The timer is armed. */
  enabled: flag(false),
  /** After the loud alarm a man overboard is raised. */
  autoMobOnTimeout: flag(true),
});
export type WatchkeepingSettings = v.InferOutput<typeof WatchkeepingSettings>;
export const WATCHKEEPING_DEFAULTS = v.parse(WatchkeepingSettings, {});

export type WatchPhase = 'idle' | 'armed' | 'prealarm' | 'alarm' | 'triggered';

export interface WatchState {
  phase: WatchPhase;
  /** Until the next check-in is due, and since then. */
  secondsRemaining: number;
  secondsOverdue: number;
}

export const dueAt = (lastTapAt: number, { intervalMinutes }: WatchkeepingSettings) =>
  lastTapAt + intervalMinutes * 60_000;

/** How far it has come with a check-in that is due at a time. `hasFired`: the man overboard was raised since. */
export function watchAt(
  { preAlarmSec, autoMobAfterSec, autoMobOnTimeout }: WatchkeepingSettings,
  dueMs: number,
  hasFired: boolean,
  now: number,
): WatchState {
  const overdue = Math.floor((now - dueMs) / 1000);
  if (overdue < 0) return { phase: 'armed', secondsRemaining: -overdue, secondsOverdue: 0 };
  const phase = (): WatchPhase => {
    if (hasFired) return 'triggered';
    if (overdue < preAlarmSec) return 'prealarm';
    return overdue < preAlarmSec + autoMobAfterSec || !autoMobOnTimeout ? 'alarm' : 'triggered';
  };
  return { phase: phase(), secondsRemaining: 0, secondsOverdue: overdue };
}
