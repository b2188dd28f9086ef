import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { isSunUp } from '../../geo/time/sun';
import type { PassageMoment } from '../../routing/passage/simulatePassage';
import { hourlyMoments } from '../../routing/router/hourlyMoments';
import type { TimelinePart } from '../../routing/timeline/passageTimeline';
import type { WatchCrewMember, WatchRotation } from './watchSystem';

/**
 * A watch's weather, from best to worst. "unsure": good by a forecast that is old, or that lacks gusts or wave periods.
 * "unknown": the forecast lacks wind or waves, or there is none.
 */
export const SEVERITIES = ['good', 'unsure', 'unknown', 'moderate', 'rough', 'dangerous'] as const;
export type WatchSeverity = (typeof SEVERITIES)[number];

/** One watch; times in epoch milliseconds. */
export interface WatchSlot {
  crewIds: readonly string[];
  /** Its number in the rota, which tells its length; unknown in schedules of earlier versions. */
  turn?: number | undefined;
  startTime: number;
  endTime: number;
  isNight: boolean;
  weatherSeverity: WatchSeverity;
  legIndex: number;
  /** The boat's expected position when the watch begins. */
  place: LatLng | null;
}

/** The passage for which watches are planned: the boat's expected positions, and the weather in its parts. */
export interface WatchedPassage {
  departureMs: number;
  arrivalMs: number;
  moments: readonly Pick<PassageMoment, 'lat' | 'lng' | 'timeMs'>[];
  parts: readonly Pick<TimelinePart, 'fromMs' | 'toMs' | 'legIndex' | 'comfort' | 'mark'>[];
}

/** The boat's expected position at a time: before the departure the passage's start, after the arrival its end. */
export function positionAt(moments: WatchedPassage['moments'], timeMs: number): LatLng | null {
  const next = moments.findIndex((moment) => moment.timeMs >= timeMs);
  const to = moments.at(next);
  const from = moments[next - 1];
  if (!to) return null;
  const { lat, lng } = from
    ? placeOnLeg(from, to, (timeMs - from.timeMs) / (to.timeMs - from.timeMs || 1))
    : to;
  return { lat, lng };
}

/** The severity of a part's weather, by its comfort index (1 to 10) and its `mark`, which includes the sailor's own limits. */
function severityOf({ comfort, mark }: WatchedPassage['parts'][number]): WatchSeverity {
  if (comfort !== null && comfort < 3) return 'dangerous';
  if (mark === 'rough' || (comfort !== null && comfort < 5)) return 'rough';
  return mark;
}

/** The worst weather between two times. */
function severityBetween(parts: WatchedPassage['parts'], fromMs: number, toMs: number): WatchSeverity {
  return worstOf(parts.filter((part) => part.fromMs < toMs && part.toMs > fromMs).map(severityOf));
}

const worstOf = (severities: readonly WatchSeverity[]): WatchSeverity =>
  SEVERITIES[Math.max(...severities.map((severity) => SEVERITIES.indexOf(severity)))] ?? 'unknown';

/**
 * Updates the weather of watches from the newest forecast along their passage; past watches keep theirs. A plan that `fits` the present
 * passage has exactly that weather. Otherwise `parts` is the weather at the plan's own places and hours: "good" is "unsure" then, and what
 * was known when the plan was made still warns where nothing is known now.
 */
export function slotsInPresentWeather(
  slots: readonly WatchSlot[],
  parts: WatchedPassage['parts'],
  fits: boolean,
): WatchSlot[] {
  const fromMs = parts[0]?.fromMs ?? Number.POSITIVE_INFINITY;
  return slots.map((slot) => {
    const { startTime, endTime, weatherSeverity: before } = slot;
    const now = endTime > fromMs ? severityBetween(parts, startTime, endTime) : before;
    if (fits) return { ...slot, weatherSeverity: now };
    const severity = now === 'unknown' ? worstOf([now, before]) : now;
    return { ...slot, weatherSeverity: severity === 'good' ? 'unsure' : severity };
  });
}

/** Where the boat is at every hour by a plan's own watches, until she arrives at `end`. Empty for plans of earlier versions. */
export function momentsOfPlan(
  slots: readonly WatchSlot[],
  end: LatLng | null,
): (LatLng & { timeMs: number })[] {
  const track = slots.flatMap(({ place, startTime }) => (place ? { ...place, time: startTime } : []));
  const [last, arrivalMs] = [track.at(-1), slots.at(-1)?.endTime];
  if (last && arrivalMs !== undefined) track.push({ ...(end ?? last), time: arrivalMs });
  return Array.from(hourlyMoments(track), ({ lat, lng, time }) => ({ lat, lng, timeMs: time }));
}

/** An older watch says nothing about who should be next. */
const ROTA_LOST_MS = 12 * HOUR_MS;

/** Returns the present watch of a schedule, or the last one if that has just ended. */
export const latestWatch = (slots: readonly WatchSlot[], nowMs: number): WatchSlot | null =>
  slots.findLast(({ startTime, endTime }) => startTime <= nowMs && nowMs - endTime < ROTA_LOST_MS) ?? null;

/**
 * Generates the watches from departure to arrival, without gaps. The crews take turns regardless of the cycle of hours.
 * Otherwise, with two people and watches of 4, 4 and 6 hours, the first would stand the watch of 6 hours and also the next one.
 * Under way, the rota goes on after `latest`, the last watch of the previous schedule that has begun.
 */
export function generateWatchSlots(
  rotations: readonly WatchRotation[],
  passage: WatchedPassage,
  latest: WatchSlot | null = null,
): WatchSlot[] {
  const { departureMs, arrivalMs, moments, parts } = passage;
  const groupCount = new Set(rotations.map(({ crewIds }) => crewIds.join())).size;
  const groups = rotations.slice(0, groupCount).map(({ crewIds }) => crewIds);
  const latestGroup = groups.findIndex((crewIds) => crewIds.includes(latest?.crewIds[0] ?? ''));
  // Whoever is on watch stays until its end.
  const isOnWatch = latest !== null && latest.endTime > departureMs && latestGroup >= 0;
  const firstTurn = latest ? (latest.turn ?? 0) + (isOnWatch ? 0 : 1) : 0;
  const firstGroup = latestGroup + (isOnWatch ? 0 : 1);
  const slots: WatchSlot[] = [];
  let startTime = departureMs;
  while (startTime < arrivalMs && rotations.length > 0) {
    const turn = firstTurn + slots.length;
    const { durationHours } = rotations[turn % rotations.length] as WatchRotation;
    const crewIds = groups[(firstGroup + slots.length) % groupCount] ?? [];
    const turnMs = isOnWatch && slots.length === 0 ? latest.endTime : startTime + durationHours * HOUR_MS;
    // The last watch goes on until the arrival, if that is less than half an hour later.
    const endTime = arrivalMs - turnMs < HOUR_MS / 2 ? arrivalMs : turnMs;
    const middleMs = (startTime + endTime) / 2;
    const middlePosition = positionAt(moments, middleMs);
    slots.push({
      crewIds,
      turn,
      startTime,
      endTime,
      isNight: middlePosition !== null && !isSunUp(middlePosition.lat, middlePosition.lng, middleMs),
      weatherSeverity: severityBetween(parts, startTime, endTime),
      legIndex: parts.find(({ toMs }) => toMs >= middleMs)?.legIndex ?? 0,
      place: positionAt(moments, startTime),
    });
    startTime = endTime;
  }
  return slots;
}

/** Whether each watch has a crew. */
export const areAllManned = (slots: readonly WatchSlot[]) => slots.every(({ crewIds }) => crewIds.length > 0);

/** Whether a watch has heavy weather. */
export const isCritical = ({ weatherSeverity }: Pick<WatchSlot, 'weatherSeverity'>) =>
  weatherSeverity === 'rough' || weatherSeverity === 'dangerous';

/** Adds the crew on call to the watches in heavy weather. */
export function doubleOnCallInHeavyWeather(
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): WatchSlot[] {
  const onCall = crew.flatMap(({ id, role }) => (role === 'onCall' ? id : []));
  return slots.map((slot) =>
    isCritical(slot) ? { ...slot, crewIds: [...new Set([...slot.crewIds, ...onCall])] } : slot,
  );
}

/** The time from which on no watch has a forecast; null if the last one has. */
export function forecastEnd(slots: readonly WatchSlot[]): number | null {
  const lastKnown = slots.findLastIndex(({ weatherSeverity }) => weatherSeverity !== 'unknown');
  return slots[lastKnown + 1]?.startTime ?? null;
}

/** Exchanges the crews of two watches, given by their indexes. */
export function swapCrews(slots: readonly WatchSlot[], first: number, second: number): WatchSlot[] {
  const crewIdsOf = (index: number, slot: WatchSlot) => slots[index]?.crewIds ?? slot.crewIds;
  return slots.map((slot, i) => {
    if (i === first) return { ...slot, crewIds: crewIdsOf(second, slot) };
    if (i === second) return { ...slot, crewIds: crewIdsOf(first, slot) };
    return slot;
  });
}

/**
 * Makes a crew member the leader of a watch. If he isn't in its crew, that is exchanged with the crew of a watch that he
 * does stand; if there is none, he replaces the present leader.
 */
export function assignWatch(slots: readonly WatchSlot[], index: number, crewId: string): WatchSlot[] {
  const currentIds = slots[index]?.crewIds ?? [];
  const ownIndex = slots.findIndex(({ crewIds }, i) => i !== index && crewIds.includes(crewId));
  if (ownIndex >= 0 && !currentIds.includes(crewId))
    return assignWatch(swapCrews(slots, index, ownIndex), index, crewId);
  const otherIds = currentIds.includes(crewId)
    ? currentIds.filter((id) => id !== crewId)
    : currentIds.slice(1);
  return slots.map((slot, i) => (i === index ? { ...slot, crewIds: [crewId, ...otherIds] } : slot));
}
