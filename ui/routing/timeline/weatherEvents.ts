import { HOUR_MS } from '../../../common/utcTime';
import type { Text } from '../../core/i18n/texts';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { type CrossSeaRisk, crossSeaOf } from '../../weather/crossSea';
import { type ReachedLimit, reachedLimits } from '../../weather/reachedLimits';
import type { Passage } from '../passage/simulatePassage';
import type { SunEvent } from './sunEvents';

/** A danger that the verdict on the passage tells. */
export interface DangerEvent {
  type: 'danger';
  danger: string;
  timeMs: number;
  text: Text;
  signal: Signal;
}

/** An event on a passage: a waypoint, sunrise or sunset, a change of weather, or the end of the forecast. */
export type TimelineEvent =
  | SunEvent
  | { type: 'waypoint'; timeMs: number; waypointIndex: number }
  | { type: 'wind'; timeMs: number; windKn: number; fromDeg: number; isRising: boolean; signal: Signal }
  | { type: 'crossSea'; timeMs: number; angle: number; risk: CrossSeaRisk; signal: Signal }
  | DangerEvent
  /** After this time the wind or the waves are unknown. */
  | { type: 'forecastEnd'; timeMs: number; signal: Signal };

type Signal = ReachedLimit['signal'] | null;

/** A change of wind speed is reported if it is larger than this. */
const CHANGE_KN = 10;
/** A cross sea that returns within this time is reported again only if its risk is higher. */
const SAME_SEA_MS = 6 * HOUR_MS;
const RISKS: readonly CrossSeaRisk[] = ['none', 'moderate', 'high'];

/**
 * Lists the changes of weather on a passage. A wind speed is compared with the last reported one, and not with the hour
 * before, so that a gale that builds slowly is reported too.
 */
export function weatherEvents({ moments, arrivalMs }: Passage, limits: AlertThresholds): TimelineEvent[] {
  const events: TimelineEvent[] = [];
  let lastReportedKn: number | null = null;
  let lastReportedRisk: CrossSeaRisk = 'none';
  let lastCrossSeaMs = Number.NEGATIVE_INFINITY;
  for (const { timeMs, weather } of moments) {
    const wind = weather.wind?.value;
    if (wind) {
      lastReportedKn ??= wind.speed;
      if (Math.abs(wind.speed - lastReportedKn) > CHANGE_KN) {
        const signal = reachedLimits({ windKn: wind.speed }, limits)[0]?.signal ?? null;
        const { speed: windKn, direction: fromDeg } = wind;
        events.push({ type: 'wind', timeMs, windKn, fromDeg, isRising: windKn > lastReportedKn, signal });
        lastReportedKn = windKn;
      }
    }
    const sea = weather.sea?.value;
    const { angle, risk } = crossSeaOf(sea ?? {});
    if (timeMs - lastCrossSeaMs > SAME_SEA_MS) lastReportedRisk = 'none';
    if (RISKS.indexOf(risk) > RISKS.indexOf(lastReportedRisk)) {
      events.push({ type: 'crossSea', timeMs, angle, risk, signal: risk === 'high' ? 'danger' : 'warn' });
      lastReportedRisk = risk;
    }
    if (risk !== 'none') lastCrossSeaMs = timeMs;
  }
  const lastKnown = moments.findLast(({ weather }) => weather.wind && weather.sea);
  if (lastKnown && lastKnown.timeMs < arrivalMs)
    events.push({ type: 'forecastEnd', timeMs: lastKnown.timeMs, signal: 'warn' });
  return events;
}
