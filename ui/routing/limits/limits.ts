import { ALERT_THRESHOLD_FIELDS, type AlertThresholds } from '../../weather/alertThresholds';
import type { SafetyLimits } from '../isochroneConfig';

/** All limits that the sailor can set: for warnings, for danger, and for routing. */
export type WeatherLimits = AlertThresholds & Pick<SafetyLimits, 'maxWindKts' | 'maxWaveM'>;
export type LimitName = keyof WeatherLimits;

interface LimitRange {
  min: number;
  max: number;
  step: number;
}

/** Lowest and highest value of each limit, and the step of its buttons. */
export const LIMIT_RANGES = {
  ...Object.fromEntries(ALERT_THRESHOLD_FIELDS.map(({ key, min, max, step }) => [key, { min, max, step }])),
  maxWindKts: { min: 15, max: 50, step: 1 },
  maxWaveM: { min: 1, max: 8, step: 0.5 },
} as Record<LimitName, LimitRange>;

/** Limits in ascending order: none may exceed the next one. Gusts have the same danger limit as the wind. */
const ORDERS: readonly (readonly LimitName[])[] = [
  ['windSpeedWarn', 'windSpeedDanger', 'maxWindKts'],
  ['windGustWarn', 'windSpeedDanger'],
  ['waveHeightWarn', 'waveHeightDanger', 'maxWaveM'],
];

const neighboursOf = (name: LimitName, side: 1 | -1): LimitName[] =>
  ORDERS.flatMap((order) => (order.includes(name) ? (order[order.indexOf(name) + side] ?? []) : []));

/** The highest possible value of a limit: the end of its range, or the next limit if that is lower. */
export const highestFor = (name: LimitName, limits: WeatherLimits): number =>
  Math.min(LIMIT_RANGES[name].max, ...neighboursOf(name, 1).map((next) => limits[next]));

/**
 * Changes a limit, at most to the value of the next one in `ORDERS`. The limits before it are reduced if they would exceed
 * it. So a change never raises another limit, which would delay its warning.
 */
export function withLimit(limits: WeatherLimits, name: LimitName, value: number): WeatherLimits {
  const newValue = Math.max(LIMIT_RANGES[name].min, Math.min(highestFor(name, limits), value));
  return neighboursOf(name, -1).reduce(
    (lowered, below) => (lowered[below] > newValue ? withLimit(lowered, below, newValue) : lowered),
    {
      ...limits,
      [name]: newValue,
    },
  );
}

/** Whether no limit exceeds the next one. Limits stored by earlier versions may. */
export const isInOrder = (limits: WeatherLimits): boolean =>
  (Object.keys(LIMIT_RANGES) as LimitName[]).every((name) =>
    neighboursOf(name, 1).every((next) => limits[name] <= limits[next]),
  );
