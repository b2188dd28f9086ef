import type { AlertThresholds } from './alertThresholds';
import type { WeatherHere } from './at/weatherAt';

/** Of one moment, or the worst of a day: knots, metres, hectopascals. What is unknown passes nothing. */
export interface WeatherToJudge {
  windKn?: number | null;
  gustKn?: number | null;
  wavesM?: number | null;
  pressureHpa?: number | null;
}

export interface PassedLimit {
  by: keyof WeatherToJudge;
  /** How much the sailor wants to know of it. */
  signal: 'warn' | 'danger';
  limit: number;
}

/** A pressure this low belongs to a storm, whatever the limits. */
export const ALERT_DANGER_PRESSURE_HPA = 995;

/** Which of the weather passes which of the sailor's own limits. A limit itself is already too much. */
export function passedLimits(
  { windKn, gustKn, wavesM, pressureHpa }: WeatherToJudge,
  limits: AlertThresholds,
): PassedLimit[] {
  const above = (
    by: keyof WeatherToJudge,
    value: number | null | undefined,
    warn: number,
    danger: number,
  ) => {
    if (value == null || value < Math.min(warn, danger)) return [];
    const signal = value >= danger ? 'danger' : 'warn';
    return [{ by, signal, limit: signal === 'danger' ? danger : warn } as const];
  };
  return [
    ...above('windKn', windKn, limits.windSpeedWarn, limits.windSpeedDanger),
    ...above('gustKn', gustKn, limits.windGustWarn, limits.windSpeedDanger),
    ...above('wavesM', wavesM, limits.waveHeightWarn, limits.waveHeightDanger),
    ...(pressureHpa != null && pressureHpa <= limits.pressureLow
      ? [
          {
            by: 'pressureHpa',
            signal: pressureHpa <= ALERT_DANGER_PRESSURE_HPA ? 'danger' : 'warn',
            limit: limits.pressureLow,
          } as const,
        ]
      : []),
  ];
}

export const toJudge = ({ wind, sea, pressure }: WeatherHere): WeatherToJudge => ({
  windKn: wind?.value.speed,
  gustKn: wind?.value.gust,
  wavesM: sea?.value.height,
  pressureHpa: pressure?.value,
});

/** How near wind and sea come to the sailor's danger limits: 1 reaches one. Tells the worst of several hours; 0 where nothing is known. */
export function strainOf({ windKn, gustKn, wavesM }: WeatherToJudge, limits: AlertThresholds): number {
  const wind = Math.max(windKn ?? 0, gustKn ?? 0) / limits.windSpeedDanger;
  return Math.max(wind, (wavesM ?? 0) / limits.waveHeightDanger);
}
