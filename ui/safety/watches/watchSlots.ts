import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { isSunUp } from '../../geo/time/sun';
import type { PassageMoment } from '../../routing/passage/reckonPassage';
import type { TimelinePart } from '../../routing/timeline/passageTimeline';
import type { WatchCrewMember, WatchRotation } from './watchSystem';

/** The best first. What no forecast knows isn't good, and "unsure" is good by an old or incomplete one. */
export const SEVERITIES = ['good', 'unsure', 'unknown', 'moderate', 'rough', 'dangerous'] as const;
export type WatchSeverity = (typeof SEVERITIES)[number];

/** One watch; times in epoch milliseconds. */
export interface WatchSlot {
  crewIds: readonly string[];
  startTime: number;
  endTime: number;
  isNight: boolean;
  weatherSeverity: WatchSeverity;
  legIndex: number;
  /** Where the boat should be when it begins. */
  place: LatLng | null;
}

/** The passage that watches are planned for. */
export interface WatchedPassage {
  departureMs: number;
  arrivalMs: number;
  moments: readonly Pick<PassageMoment, 'lat' | 'lng' | 'timeMs'>[];
  parts: readonly Pick<TimelinePart, 'fromMs' | 'toMs' | 'legIndex' | 'comfort' | 'mark'>[];
}

/** Where the boat should be then; at the ends of the passage before and after it. */
export function boatAt(moments: WatchedPassage['moments'], timeMs: number): LatLng | null {
  const next = moments.findIndex((moment) => moment.timeMs >= timeMs);
  const to = moments.at(next);
  const from = moments[next - 1];
  if (!to) return null;
  const { lat, lng } = from
    ? placeOnLeg(from, to, (timeMs - from.timeMs) / (to.timeMs - from.timeMs || 1))
    : to;
  return { lat, lng };
}

/** By the comfort index, from 1 to 10, and by the sailor's own limits. */
function severityOf({ comfort, mark }: WatchedPassage['parts'][number]): WatchSeverity {
  if (comfort !== null && comfort < 3) return 'dangerous';
  if (mark === 'rough' || (comfort !== null && comfort < 5)) return 'rough';
  return mark;
}

/** The worst weather of a watch. */
function severityBetween(parts: WatchedPassage['parts'], fromMs: number, toMs: number): WatchSeverity {
  const ranks = parts
    .filter((part) => part.fromMs < toMs && part.toMs > fromMs)
    .map((part) => SEVERITIES.indexOf(severityOf(part)));
  return SEVERITIES[Math.max(...ranks)] ?? 'unknown';
}

/**
 * The watches in the weather that is forecast for the route by now; those that are over keep theirs. Null stands for
 * watches that don't follow the route: by their old forecast nothing is surely good.
 */
export function inPresentWeather(
  slots: readonly WatchSlot[],
  parts: WatchedPassage['parts'] | null,
): WatchSlot[] {
  const fromMs = parts?.[0]?.fromMs ?? Number.POSITIVE_INFINITY;
  return slots.map((slot) => {
    const { startTime, endTime, weatherSeverity } = slot;
    if (!parts) return weatherSeverity === 'good' ? { ...slot, weatherSeverity: 'unsure' } : slot;
    if (endTime <= fromMs) return slot;
    return { ...slot, weatherSeverity: severityBetween(parts, startTime, endTime) };
  });
}

/**
 * The watches from departure to arrival, without gaps. The last one ends with the passage. The groups go on in turn when
 * the cycle of hours begins again: two people on 4-4-6 never stand two watches in a row.
 */
export function generateWatchSlots(
  rotations: readonly WatchRotation[],
  passage: WatchedPassage,
): WatchSlot[] {
  const { departureMs, arrivalMs, moments, parts } = passage;
  const groupCount = new Set(rotations.map(({ crewIds }) => crewIds.join())).size;
  const slots: WatchSlot[] = [];
  let startTime = departureMs;
  while (startTime < arrivalMs && rotations.length > 0) {
    const { durationHours } = rotations[slots.length % rotations.length] as WatchRotation;
    const { crewIds } = rotations[slots.length % groupCount] as WatchRotation;
    const endTime = Math.min(startTime + durationHours * HOUR_MS, arrivalMs);
    const middle = (startTime + endTime) / 2;
    const halfWay = boatAt(moments, middle);
    slots.push({
      crewIds,
      startTime,
      endTime,
      isNight: halfWay !== null && !isSunUp(halfWay.lat, halfWay.lng, middle),
      weatherSeverity: severityBetween(parts, startTime, endTime),
      legIndex: parts.find(({ toMs }) => toMs >= middle)?.legIndex ?? 0,
      place: boatAt(moments, startTime),
    });
    startTime = endTime;
  }
  return slots;
}

/** False when the crew has left a watch to nobody. */
export const areAllManned = (slots: readonly WatchSlot[]) => slots.every(({ crewIds }) => crewIds.length > 0);

export const isCritical = ({ weatherSeverity }: Pick<WatchSlot, 'weatherSeverity'>) =>
  weatherSeverity === 'rough' || weatherSeverity === 'dangerous';

/** Whoever is on call joins the watches in heavy weather. */
export function doubleOnCallInHeavyWeather(
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): WatchSlot[] {
  const onCall = crew.flatMap(({ id, role }) => (role === 'onCall' ? id : []));
  return slots.map((slot) =>
    isCritical(slot) ? { ...slot, crewIds: [...new Set([...slot.crewIds, ...onCall])] } : slot,
  );
}

/** The first moment from which no watch has a forecast any more; null when the last one has. */
export function forecastEnd(slots: readonly WatchSlot[]): number | null {
  const lastKnown = slots.findLastIndex(({ weatherSeverity }) => weatherSeverity !== 'unknown');
  return slots[lastKnown + 1]?.startTime ?? null;
}

/** Gives two watches each other's crew. */
export const swapCrews = (slots: readonly WatchSlot[], one: number, other: number): WatchSlot[] =>
  slots.map((slot, i) => {
    const from = slots[i === one ? other : i === other ? one : i];
    return from ? { ...slot, crewIds: from.crewIds } : slot;
  });

/** Puts somebody at the head of a watch, in exchange for the next one of his own if he stands any. */
export function assignWatch(slots: readonly WatchSlot[], index: number, crewId: string): WatchSlot[] {
  const others = slots[index]?.crewIds ?? [];
  const own = slots.findIndex(({ crewIds }, i) => i !== index && crewIds.includes(crewId));
  if (own >= 0 && !others.includes(crewId)) return swapCrews(slots, index, own);
  const rest = others.includes(crewId) ? others.filter((id) => id !== crewId) : others.slice(1);
  return slots.map((slot, i) => (i === index ? { ...slot, crewIds: [crewId, ...rest] } : slot));
}
