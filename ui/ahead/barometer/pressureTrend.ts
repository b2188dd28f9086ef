import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { type WeatherOnHand, type WeatherValue, weatherAt } from '../../weather/at/weatherAt';

/** Changes over three hours, in hectopascals. */
const SLOW = 1;
const RAPID = 3;
const VERY_RAPID = 6;

export type PressureTrend =
  'fallingVeryRapidly' | 'fallingRapidly' | 'fallingSlowly' | 'steady' | 'risingSlowly' | 'risingRapidly';

/** What a change over three hours announces. A rise is only rapid behind a front. */
export function pressureTrendClass(change3h: number): PressureTrend {
  if (change3h <= -VERY_RAPID) return 'fallingVeryRapidly';
  if (change3h <= -RAPID) return 'fallingRapidly';
  if (change3h <= -SLOW) return 'fallingSlowly';
  if (change3h >= VERY_RAPID) return 'risingRapidly';
  return change3h >= SLOW ? 'risingSlowly' : 'steady';
}

export function pressureTrendArrow(change: number): string {
  if (Math.abs(change) < SLOW) return '→';
  if (change < 0) return change <= -RAPID ? '↓' : '↘';
  return change >= RAPID ? '↑' : '↗';
}

/** How much a change wants to be looked at, falling or rising. */
export function pressureChangeSignal(change: number): 'good' | 'warn' | 'danger' {
  if (Math.abs(change) >= RAPID) return 'danger';
  return Math.abs(change) >= SLOW ? 'warn' : 'good';
}

export interface PressureTendencySummary {
  currentPressure: WeatherValue<number>;
  /** Null where the same source has no pressure at that earlier hour: two forecasts differ without any change. */
  trend3h: number | null;
  trend6h: number | null;
  trend12h: number | null;
  /** Of the last 24 hours, the oldest first. */
  sparklineValues: number[];
}

const DAY_HOURS = 24;

/** The pressure at a time and how it came to be; null where it isn't known. */
export function computePressureTendency(
  pressureAt: (timeMs: number) => WeatherValue<number> | null,
  timeMs: number,
): PressureTendencySummary | null {
  const nowMs = Math.floor(timeMs / HOUR_MS) * HOUR_MS;
  const currentPressure = pressureAt(nowMs);
  if (!currentPressure) return null;
  const before = (count: number) => {
    const earlier = pressureAt(nowMs - count * HOUR_MS);
    return earlier?.source === currentPressure.source ? earlier.value : null;
  };
  const changeSince = (count: number) => {
    const earlier = before(count);
    return earlier === null ? null : Math.round((currentPressure.value - earlier) * 10) / 10;
  };
  return {
    currentPressure,
    trend3h: changeSince(3),
    trend6h: changeSince(6),
    trend12h: changeSince(12),
    sparklineValues: Array.from({ length: DAY_HOURS }, (_, i) => before(DAY_HOURS - 1 - i)).filter(
      (value) => value !== null,
    ),
  };
}

/** A forecast file often begins only now: then the forecast service tells how the pressure came to be. */
export function pressureTendencyAt(
  onHand: WeatherOnHand,
  at: LatLng,
  timeMs: number,
): PressureTendencySummary | null {
  const [best, other] = [onHand, { ...onHand, file: null }].map((some) =>
    computePressureTendency((ms) => weatherAt(some, at, ms).pressure, timeMs),
  );
  return best && (best.trend12h !== null || other?.trend12h == null) ? best : (other ?? null);
}
