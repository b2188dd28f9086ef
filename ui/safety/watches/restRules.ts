import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { isCritical, type WatchSlot } from './watchSlots';
import type { WatchCrewMember } from './watchSystem';

const MIN_REST_BETWEEN_WATCHES_HOURS = 6;
const MIN_REST_24H_HOURS = 10;

/** Watch hours of a crew member on the passage. */
export interface CrewWatchStats {
  crewId: string;
  name: string;
  color: string;
  totalHours: number;
  nightHours: number;
  /** Number of watches in heavy weather. */
  criticalSlots: number;
  slotCount: number;
}

const hoursOf = ({ startTime, endTime }: WatchSlot) => (endTime - startTime) / HOUR_MS;
const hoursOfAll = (slots: readonly WatchSlot[]) => slots.reduce((sum, slot) => sum + hoursOf(slot), 0);
const slotsOf = (slots: readonly WatchSlot[], { id }: WatchCrewMember) =>
  slots.filter(({ crewIds }) => crewIds.includes(id)).sort((a, b) => a.startTime - b.startTime);

/** The watch hours of each crew member, in the crew's order. */
export const computeCrewWatchStats = (
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): CrewWatchStats[] =>
  crew.map((member) => {
    const ownSlots = slotsOf(slots, member);
    return {
      crewId: member.id,
      name: member.name,
      color: member.color,
      totalHours: hoursOfAll(ownSlots),
      nightHours: hoursOfAll(ownSlots.filter(({ isNight }) => isNight)),
      criticalSlots: ownSlots.filter(isCritical).length,
      slotCount: ownSlots.length,
    };
  });

/** A crew member's rest that is shorter than the rules require. */
export interface RestViolation {
  crewId: string;
  name: string;
  /** "consecutive": too little rest between two watches. "min-rest": too little in the 24 hours from the start of a watch. */
  type: 'consecutive' | 'min-rest';
  restHours: number;
  requiredHours: number;
  /** Number of times that this person gets so little rest. */
  count: number;
}

/** Finds the violations of the rest rules. Those of one person with equally little rest are counted in one record. */
export function findRestViolations(
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): RestViolation[] {
  return crew.flatMap((member) => {
    const ownSlots = slotsOf(slots, member);
    const restsBetween = ownSlots
      .slice(1)
      .map((slot, i) => (slot.startTime - (ownSlots[i] as WatchSlot).endTime) / HOUR_MS);
    const dailyRests = ownSlots.map(
      ({ startTime }) => 24 - watchHoursWithin(ownSlots, startTime, startTime + DAY_MS),
    );
    const breaches = (type: RestViolation['type'], rests: readonly number[], requiredHours: number) => {
      const shortRests = rests
        .map((hours) => Math.round(hours * 10) / 10)
        .filter((hours) => hours < requiredHours);
      return [...new Set(shortRests)].map((restHours) => ({
        crewId: member.id,
        name: member.name,
        type,
        restHours,
        requiredHours,
        count: shortRests.filter((hours) => hours === restHours).length,
      }));
    };
    return [
      ...breaches('consecutive', restsBetween, MIN_REST_BETWEEN_WATCHES_HOURS),
      ...breaches('min-rest', dailyRests, MIN_REST_24H_HOURS),
    ];
  });
}

/** Hours of these watches that lie between two times. */
const watchHoursWithin = (slots: readonly WatchSlot[], fromMs: number, toMs: number) =>
  slots.reduce(
    (sum, { startTime, endTime }) =>
      sum + Math.max(0, Math.min(endTime, toMs) - Math.max(startTime, fromMs)) / HOUR_MS,
    0,
  );
