import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { isCritical, type WatchSlot } from './watchSlots';
import type { WatchCrewMember } from './watchSystem';

const MIN_REST_BETWEEN_WATCHES_HOURS = 6;
const MIN_REST_24H_HOURS = 10;

export interface CrewWatchStats {
  crewId: string;
  name: string;
  color: string;
  totalHours: number;
  nightHours: number;
  criticalSlots: number;
  slotCount: number;
}

const hoursOf = ({ startTime, endTime }: WatchSlot) => (endTime - startTime) / HOUR_MS;
const hoursOfAll = (slots: readonly WatchSlot[]) => slots.reduce((sum, slot) => sum + hoursOf(slot), 0);
const slotsOf = (slots: readonly WatchSlot[], { id }: WatchCrewMember) =>
  slots.filter(({ crewIds }) => crewIds.includes(id)).sort((a, b) => a.startTime - b.startTime);

/** What each of the crew stands, in crew order. */
export const computeCrewWatchStats = (
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): CrewWatchStats[] =>
  crew.map((member) => {
    const own = slotsOf(slots, member);
    return {
      crewId: member.id,
      name: member.name,
      color: member.color,
      totalHours: hoursOfAll(own),
      nightHours: hoursOfAll(own.filter(({ isNight }) => isNight)),
      criticalSlots: own.filter(isCritical).length,
      slotCount: own.length,
    };
  });

export interface RestViolation {
  crewId: string;
  name: string;
  /** Between two watches, or in the 24 hours from the start of a watch. */
  type: 'consecutive' | 'min-rest';
  restHours: number;
  requiredHours: number;
  /** How often it happens to this person. */
  count: number;
}

/** Where somebody gets too little rest. Equal breaches of one person are one record. */
export function findRestViolations(
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): RestViolation[] {
  return crew.flatMap((member) => {
    const own = slotsOf(slots, member);
    const between = own.slice(1).map((slot, i) => (slot.startTime - (own[i] as WatchSlot).endTime) / HOUR_MS);
    const daily = own.map(({ startTime }) => 24 - hoursWithin(own, startTime, startTime + DAY_MS));
    const breaches = (type: RestViolation['type'], rests: readonly number[], requiredHours: number) => {
      const short = rests.map((rest) => Math.round(rest * 10) / 10).filter((rest) => rest < requiredHours);
      return [...new Set(short)].map((restHours) => ({
        crewId: member.id,
        name: member.name,
        type,
        restHours,
        requiredHours,
        count: short.filter((rest) => rest === restHours).length,
      }));
    };
    return [
      ...breaches('consecutive', between, MIN_REST_BETWEEN_WATCHES_HOURS),
      ...breaches('min-rest', daily, MIN_REST_24H_HOURS),
    ];
  });
}

const hoursWithin = (slots: readonly WatchSlot[], fromMs: number, toMs: number) =>
  slots.reduce(
    (sum, { startTime, endTime }) =>
      sum + Math.max(0, Math.min(endTime, toMs) - Math.max(startTime, fromMs)) / HOUR_MS,
    0,
  );
