import { maxBy } from '../../common/maxBy';
import { type LegDay, type WorstValues, worstOfAll } from '../ahead/danger/legDays';
import { nameOfWaypoint, type RoutePoint } from '../planning/routes/alongRoute';
import type { Passage } from '../routing/passage/simulatePassage';
import type { AlertThresholds } from '../weather/alertThresholds';
import { reachedLimits, shareOfDangerLimit } from '../weather/reachedLimits';

/** The coming days' weather on a leg, or on a group of successive legs if the route has many. */
export interface LegWeatherSummary {
  /** Index of the group's first leg. */
  legIndex: number;
  from: string;
  to: string;
  distanceNm: number;
  /** Courses in degrees true: several if the leg bends round land, none for a group. */
  coursesDeg: readonly number[];
  arrivalMs: number;
  /** Its latitude nearest to the equator, without sign. */
  lat: number;
  /** Empty where the boat gets there after the end of the forecast. */
  days: Omit<LegDay, 'waypointIndex'>[];
}

const LEG_SUMMARY_MAX_GROUPS = 6;

/**
 * The first leg of each group. A group ends where a place has a name, because the sailor looks for his arrival in that harbour. Long
 * groups are divided while there is room for more.
 */
function groupStartsOf(legCount: number, isNamed: (leg: number) => boolean): number[] {
  const legs = Array.from({ length: legCount }, (_, leg) => leg);
  const named = legs.filter((leg) => leg === 0 || isNamed(leg));
  const everyNth = Math.ceil(named.length / LEG_SUMMARY_MAX_GROUPS);
  const sectionStarts = named.filter((_, i) => i % everyNth === 0);
  for (let size = Math.ceil(legCount / LEG_SUMMARY_MAX_GROUPS); ; size++) {
    const starts = sectionStarts.flatMap((start, i) => {
      const section = legs.slice(start, sectionStarts[i + 1]);
      const groupSize = Math.ceil(section.length / Math.ceil(section.length / size));
      return section.filter((_, leg) => leg % groupSize === 0);
    });
    if (starts.length <= LEG_SUMMARY_MAX_GROUPS) return starts;
  }
}

/**
 * Summarizes the weather by leg, between the `pointsOfPassage`. Of more than six legs, successive ones are grouped. `waypoints` are those
 * of the route, of which some have a name.
 */
export function buildLegWeatherSummary(
  points: readonly RoutePoint[],
  waypoints: readonly Pick<RoutePoint, 'name'>[],
  { legs, firstLeg }: Pick<Passage, 'legs' | 'firstLeg'>,
  legDays: readonly LegDay[],
): LegWeatherSummary[] {
  const groupStarts = groupStartsOf(legs.length, (leg) => Boolean(waypoints[firstLeg + leg]?.name));
  return groupStarts.map((legIndex, i) => {
    const group = legs.slice(legIndex, groupStarts[i + 1]);
    const groupDays = legDays.filter(
      ({ waypointIndex }) =>
        waypointIndex >= firstLeg + legIndex && waypointIndex < firstLeg + legIndex + group.length,
    );
    const dates = [...new Set(groupDays.map(({ day }) => day))].sort();
    return {
      legIndex,
      from: nameOfWaypoint(points, legIndex),
      to: nameOfWaypoint(points, legIndex + group.length),
      distanceNm: group.reduce((sum, leg) => sum + leg.distanceNm, 0),
      coursesDeg: group.length === 1 ? (group[0]?.coursesDeg ?? []) : [],
      arrivalMs: group.at(-1)?.endMs ?? 0,
      lat: Math.min(...points.slice(legIndex, legIndex + group.length + 1).map(({ lat }) => Math.abs(lat))),
      days: dates.map((date) => {
        const sameDay = groupDays.filter(({ day }) => day === date);
        const met = sameDay.flatMap((leg) => leg.met ?? []);
        return {
          day: date,
          // The worst weather anywhere on the leg that day, and the worst that the boat meets there.
          onLeg: worstOfAll(sameDay.map(({ onLeg }) => onLeg)),
          met: met.length > 0 ? worstOfAll(met) : null,
          isKnown: sameDay.every(({ isKnown }) => isKnown),
          isMetKnown: sameDay.every(({ isMetKnown }) => isMetKnown),
        };
      }),
    };
  });
}

/** The day on which the boat meets the worst weather of the leg; null if she isn't there on any of them. */
export const worstDayMet = (days: LegWeatherSummary['days'], limits: AlertThresholds) =>
  maxBy(days, ({ met }) => met && shareOfDangerLimit(met, limits));

export type DayRisk = 'danger' | 'warn' | 'within' | 'unknown';

/**
 * Compares what the boat meets on a day with the sailor's own limits, and looks for dangerous seas. It is "within" only if all is
 * known from a recent forecast.
 */
export function riskOf(
  { windKn, gustKn, wavesM, pressureHpa, seaRisk }: WorstValues,
  isKnown: boolean,
  limits: AlertThresholds,
): DayRisk {
  const reached = reachedLimits({ windKn, gustKn, wavesM, pressureHpa }, limits);
  if (reached.some(({ signal }) => signal === 'danger') || seaRisk === 2) return 'danger';
  if (reached.length > 0 || seaRisk === 1) return 'warn';
  return isKnown ? 'within' : 'unknown';
}
