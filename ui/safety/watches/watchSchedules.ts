import * as v from 'valibot';
import { HOUR_MS } from '../../../common/utcTime';
import { formatDate } from '../../core/i18n/format';
import { storedList, storedText, storedValue } from '../../core/store/storedValue';
import { SEVERITIES, type WatchSlot } from './watchSlots';
import { WatchCrewMember, WatchSystemType } from './watchSystem';

/** A watch as it is stored: its times are ISO texts. */
const SavedSlot = v.object({
  crewIds: v.array(v.string()),
  turn: v.fallback(v.optional(v.number()), undefined),
  startTime: v.pipe(v.string(), v.isoTimestamp()),
  endTime: v.pipe(v.string(), v.isoTimestamp()),
  isNight: v.boolean(),
  weatherSeverity: v.fallback(v.picklist(SEVERITIES), 'unknown'),
  legIndex: v.number(),
  place: v.fallback(v.nullable(v.object({ lat: v.number(), lng: v.number() })), null),
});

/** The route and departure for which a schedule was made. It is outdated when they change. */
const MadeFor = v.object({
  routeId: v.string(),
  /** The waypoints' positions as one text, to notice changes. */
  way: v.fallback(v.string(), ''),
  /** The planned departure; null to leave as soon as possible. */
  plannedMs: v.fallback(v.nullable(v.number()), null),
});
export type MadeFor = v.InferOutput<typeof MadeFor>;

/** A saved schedule, as it is stored. */
export const SavedWatchSchedule = v.object({
  ...MadeFor.entries,
  id: v.string(),
  name: v.string(),
  createdAt: v.string(),
  routeName: v.string(),
  crew: v.array(WatchCrewMember),
  systemType: WatchSystemType,
  departureTime: v.pipe(v.string(), v.isoTimestamp()),
  arrivalTime: v.pipe(v.string(), v.isoTimestamp()),
  slots: v.array(SavedSlot),
});
export type SavedWatchSchedule = v.InferOutput<typeof SavedWatchSchedule>;

export const CREW_STORAGE_KEY = 'brivanta-crew';
export const WATCH_SCHEDULES_STORAGE_KEY = 'brivanta-watch-schedules';

export const storedCrew = storedList(CREW_STORAGE_KEY, WatchCrewMember);
export const storedSystem = storedText('brivanta-watch-system', WatchSystemType, '4h');
/** The saved schedules, the newest first. */
export const storedSchedules = storedList(WATCH_SCHEDULES_STORAGE_KEY, SavedWatchSchedule);

/** The schedule that is generated, but not saved yet. */
export const storedDraft = storedValue('brivanta-watch-draft', v.nullable(SavedWatchSchedule), null);

export const slotsFromSchedule = ({ slots }: Pick<SavedWatchSchedule, 'slots'>): WatchSlot[] =>
  slots.map((slot) => ({
    ...slot,
    startTime: Date.parse(slot.startTime),
    endTime: Date.parse(slot.endTime),
  }));

export const slotsToSave = (slots: readonly WatchSlot[]): SavedWatchSchedule['slots'] =>
  slots.map((slot) => ({
    ...slot,
    crewIds: [...slot.crewIds],
    startTime: new Date(slot.startTime).toISOString(),
    endTime: new Date(slot.endTime).toISOString(),
  }));

/** Returns the newest saved schedule of a route whose watches are being stood now. */
export const runningSchedule = (saved: readonly SavedWatchSchedule[], routeId: string, nowMs: number) =>
  saved.find(
    ({ routeId: id, departureTime, arrivalTime }) =>
      id === routeId && Date.parse(departureTime) <= nowMs && nowMs < Date.parse(arrivalTime),
  );

/** "Brest – Horta — 24 Dec" */
export const scheduleName = (routeName: string, departureMs: number) =>
  `${routeName} — ${formatDate(departureMs, { day: 'numeric', month: 'short' })}`;

/** Whether a schedule still fits the passage. "unsure": it isn't known whether the boat left as planned. */
export type ScheduleFit = 'fits' | 'unsure' | 'outdated';

/** Maximum delay of the departure. After a longer one the watches no longer fit. */
const LATE_MS = 2 * HOUR_MS;

/** The active route, with which a schedule is compared. */
interface RouteNow {
  madeFor: MadeFor;
  /** The boat has left the route's start; null while its position is unknown. */
  isUnderWay: boolean | null;
  nowMs: number;
}

/** Compares a schedule with the active route and its planned departure. */
export function fitOf(
  schedule: MadeFor & { departureMs: number; arrivalMs: number },
  { madeFor: { routeId, way, plannedMs }, isUnderWay, nowMs }: RouteNow,
): ScheduleFit {
  const isSamePlan = schedule.routeId === routeId && schedule.way === way && schedule.plannedMs === plannedMs;
  if (!isSamePlan || nowMs >= schedule.arrivalMs) return 'outdated';
  if (isUnderWay || nowMs < schedule.departureMs + LATE_MS) return 'fits';
  return isUnderWay === null ? 'unsure' : 'outdated';
}
