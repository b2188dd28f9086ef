import { type LegDay, type WorstValues, worstOfAll } from '../ahead/danger/legDays';
import type { RoutePoint } from '../planning/routes/alongRoute';
import type { Passage } from '../routing/passage/reckonPassage';
import type { AlertThresholds } from '../weather/alertThresholds';
import { reachedLimits } from '../weather/reachedLimits';

/** The coming days on a leg, or on several legs of a route that has many. */
export interface LegWeatherSummary {
  /** The first of its legs. */
  legIndex: number;
  from: string;
  to: string;
  distanceNm: number;
  /** Empty where the boat gets there after the end of the forecast. */
  days: Omit<LegDay, 'waypointIndex'>[];
}

const LEG_SUMMARY_MAX_GROUPS = 6;

const nameOf = (waypoints: readonly RoutePoint[], index: number) =>
  waypoints[index]?.name || `WPT ${index + 1}`;

export function buildLegWeatherSummary(
  waypoints: readonly RoutePoint[],
  legs: Passage['legs'],
  legDays: readonly LegDay[],
): LegWeatherSummary[] {
  const size = Math.max(1, Math.ceil(legs.length / LEG_SUMMARY_MAX_GROUPS));
  const starts = Array.from({ length: Math.ceil(legs.length / size) }, (_, i) => i * size);
  return starts.map((legIndex) => {
    const group = legs.slice(legIndex, legIndex + size);
    const ofGroup = legDays.filter(
      ({ waypointIndex }) => waypointIndex >= legIndex && waypointIndex < legIndex + size,
    );
    const days = [...new Set(ofGroup.map(({ day }) => day))].sort();
    return {
      legIndex,
      from: nameOf(waypoints, legIndex),
      to: nameOf(waypoints, legIndex + group.length),
      distanceNm: group.reduce((sum, leg) => sum + leg.distanceNm, 0),
      days: days.map((day) => {
        const all = ofGroup.filter((leg) => leg.day === day);
        const met = all.flatMap((leg) => leg.met ?? []);
        return {
          day,
          onLeg: worstOfAll(all.map(({ onLeg }) => onLeg)),
          met: met.length > 0 ? worstOfAll(met) : null,
          isKnown: all.every(({ isKnown }) => isKnown),
        };
      }),
    };
  });
}

export type DayRisk = 'danger' | 'warn' | 'within' | 'unknown';

/** How values stand to the sailor's own limits. "within" takes all of them. */
export function riskOf(
  { windKn, gustKn, wavesM, pressureHpa }: WorstValues,
  limits: AlertThresholds,
): DayRisk {
  const passed = reachedLimits({ windKn, gustKn, wavesM, pressureHpa }, limits);
  if (passed.some(({ signal }) => signal === 'danger')) return 'danger';
  if (passed.length > 0) return 'warn';
  return [windKn, gustKn, wavesM, pressureHpa].includes(null) ? 'unknown' : 'within';
}
