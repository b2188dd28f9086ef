import { ALERT_THRESHOLD_FIELDS, type AlertThresholds } from '../../weather/alertThresholds';
import type { SafetyLimits } from '../isochroneConfig';

/** All that the sailor sets: where the weather warns, where danger begins, and what the router never sails into. */
export type WeatherLimits = AlertThresholds & Pick<SafetyLimits, 'maxWindKts' | 'maxWaveM'>;
export type LimitName = keyof WeatherLimits;

interface LimitRange {
  min: number;
  max: number;
  step: number;
}

export const LIMIT_RANGES = {
  ...Object.fromEntries(ALERT_THRESHOLD_FIELDS.map(({ key, min, max, step }) => [key, { min, max, step }])),
  maxWindKts: { min: 15, max: 50, step: 1 },
  maxWaveM: { min: 1, max: 8, step: 0.5 },
} as Record<LimitName, LimitRange>;

/** No limit lies above the next one. Danger begins for gusts where it does for wind. */
const LADDERS: readonly (readonly LimitName[])[] = [
  ['windSpeedWarn', 'windSpeedDanger', 'maxWindKts'],
  ['windGustWarn', 'windSpeedDanger'],
  ['waveHeightWarn', 'waveHeightDanger', 'maxWaveM'],
];

const neighboursOf = (name: LimitName, side: 1 | -1): LimitName[] =>
  LADDERS.flatMap((ladder) => (ladder.includes(name) ? (ladder[ladder.indexOf(name) + side] ?? []) : []));

/** How high a limit can be set: raising it stops at the next one. */
export const highestFor = (name: LimitName, limits: WeatherLimits): number =>
  Math.min(LIMIT_RANGES[name].max, ...neighboursOf(name, 1).map((next) => limits[next]));

/** One limit changed. Those below go down with it, so that the change never makes anybody warn later. */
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

/** Stored limits can stand in another order: earlier versions kept none. */
export const isInOrder = (limits: WeatherLimits): boolean =>
  (Object.keys(LIMIT_RANGES) as LimitName[]).every((name) =>
    neighboursOf(name, 1).every((next) => limits[name] <= limits[next]),
  );
