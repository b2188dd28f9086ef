import type { AlertThresholds } from './alertThresholds';
import type { WeatherHere } from './at/weatherAt';

/** Weather of an hour, or the worst of a day: knots, metres, hectopascals. An unknown value passes no limit. */
export interface WeatherFigures {
  windKn?: number | null;
  gustKn?: number | null;
  wavesM?: number | null;
  pressureHpa?: number | null;
}

/** A limit that the weather reaches, and the quantity that reaches it. */
export interface ReachedLimit {
  quantity: keyof WeatherFigures;
  signal: 'warn' | 'danger';
  limit: number;
}

/** A pressure that reaches the sailor's limit is a danger if it is this low, otherwise a warning. */
export const ALERT_DANGER_PRESSURE_HPA = 995;

/** The sailor's limits that are reached or passed. */
export function reachedLimits(
  { windKn, gustKn, wavesM, pressureHpa }: WeatherFigures,
  limits: AlertThresholds,
): ReachedLimit[] {
  const upperLimit = (
    quantity: keyof WeatherFigures,
    value: number | null | undefined,
    warn: number,
    danger: number,
  ) => {
    if (value == null || value < Math.min(warn, danger)) return [];
    const signal = value >= danger ? 'danger' : 'warn';
    return [{ quantity, signal, limit: signal === 'danger' ? danger : warn } as const];
  };
  return [
    ...upperLimit('windKn', windKn, limits.windSpeedWarn, limits.windSpeedDanger),
    // Gusts have no danger limit. The wind's danger limit is used instead.
    ...upperLimit('gustKn', gustKn, limits.windGustWarn, limits.windSpeedDanger),
    ...upperLimit('wavesM', wavesM, limits.waveHeightWarn, limits.waveHeightDanger),
    ...(pressureHpa != null && pressureHpa <= limits.pressureLow
      ? [
          {
            quantity: 'pressureHpa',
            signal: pressureHpa <= ALERT_DANGER_PRESSURE_HPA ? 'danger' : 'warn',
            limit: limits.pressureLow,
          } as const,
        ]
      : []),
  ];
}

/** Converts the result of `weatherAt` for `reachedLimits`. */
export const figuresOf = ({ wind, sea, pressure }: WeatherHere): WeatherFigures => ({
  windKn: wind?.value.speed,
  gustKn: wind?.value.gust,
  wavesM: sea?.value.height,
  pressureHpa: pressure?.value,
});

/**
 * Wind or waves as a share of the sailor's danger limits, whichever is higher: 1 reaches a limit. Unknown values count as 0. Used
 * to find the worst hour.
 */
export function shareOfDangerLimit(
  { windKn, gustKn, wavesM }: WeatherFigures,
  limits: AlertThresholds,
): number {
  const wind = Math.max(windKn ?? 0, gustKn ?? 0) / limits.windSpeedDanger;
  return Math.max(wind, (wavesM ?? 0) / limits.waveHeightDanger);
}
