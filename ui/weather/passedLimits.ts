import type { AlertThresholds } from './alertThresholds';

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

/** So low a pressure belongs to a storm, whatever the limits. */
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
