import * as v from 'valibot';
import {
  foldLongitude,
  haversineMeters,
  initialBearingDeg,
  type LatLng,
  longitudeDifference,
  METRES_PER_NM,
} from '../../../common/sphere';
import { uncertaintyNm } from '../../course/reckoning/deadReckoning';
import { FAST_MPS } from '../../onboard/ship/boatNow';
import { FINE_ACCURACY_M } from '../formats';
import type { BoatPlace } from './boatPlace';
import {
  computeDriftDatum,
  type DriftDatum,
  type DriftInputs,
  type MarkDoubt,
  SAR_OBJECT_CATEGORIES,
  windOf,
} from './drift';
import { type SearchPatternConfig, type SearchPatternPoint, searchPatternWaypoints } from './searchPatterns';

const isoTime = v.pipe(
  v.string(),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);
const orNull = <T>(schema: v.GenericSchema<unknown, T>) =>
  v.optional(v.fallback(v.nullable(schema), null), null);
const degrees = (most: number) => orNull(v.pipe(v.number(), v.minValue(-most), v.maxValue(most)));

/** Where and when a watchkeeper was last known to be on board. */
export const CheckIn = v.object({ latitude: degrees(90), longitude: degrees(180), at: isoTime });
export type CheckIn = v.InferOutput<typeof CheckIn>;

/** Somebody overboard, as it is stored. Of a damaged record whatever can be read still counts. */
export const MobEvent = v.object({
  /** Where the boat was; null until a position comes. */
  latitude: degrees(90),
  longitude: degrees(180),
  /** Metres; null when nobody tells. */
  accuracyM: orNull(v.number()),
  /** When the alarm was given, and when the boat was at the mark: later, when there was no position at first. */
  triggeredAt: orNull(isoTime),
  markedAt: orNull(isoTime),
  /** When a receiver last knew where the boat was, if the mark follows from that by dead reckoning. */
  fixAt: orNull(isoTime),
  /** By how much the clock was set since the alarm: the times of this record are those of before. */
  clockSetMs: v.optional(v.fallback(v.number(), 0), 0),
  sarCategory: v.optional(v.fallback(v.picklist(SAR_OBJECT_CATEGORIES), 'piwUnknown'), 'piwUnknown'),
  wind: orNull(v.object({ east: v.number(), north: v.number(), seconds: v.number() })),
  /** The watchkeeper's last one, when nobody pressed the button: the fall was some time between then and the mark. */
  checkIn: orNull(CheckIn),
});
export type MobEvent = v.InferOutput<typeof MobEvent>;

export function markOf({ latitude, longitude }: Pick<MobEvent, 'latitude' | 'longitude'>): LatLng | null {
  return latitude === null || longitude === null ? null : { lat: latitude, lng: longitude };
}

/** For the first position that comes. A damaged record that has lost its own takes no other. */
export const isWaiting = ({ latitude, triggeredAt, markedAt }: MobEvent) =>
  latitude === null && triggeredAt !== null && markedAt === null;

/** A time of the record by the present clock, in epoch milliseconds. */
export const byPresentClock = ({ clockSetMs }: MobEvent, time: string | null): number | null =>
  time === null ? null : Date.parse(time) + clockSetMs;

/** The event with its mark at a place of the boat. */
function withMark(event: MobEvent, { lat, lng, at, accuracyM, fixAt }: BoatPlace): MobEvent {
  const recorded = (time: number) => new Date(time - event.clockSetMs).toISOString();
  return {
    ...event,
    latitude: lat,
    longitude: lng,
    accuracyM,
    markedAt: recorded(at),
    fixAt: fixAt === null ? null : recorded(fixAt),
  };
}

/**
 * A mark by dead reckoning, once a receiver knows the boat's place again: it was off by as much as the boat was. What
 * remains uncertain is how she was reckoned since.
 */
export function withReckoningMended(event: MobEvent, reckoned: LatLng, fix: BoatPlace): MobEvent {
  const mark = markOf(event);
  if (!mark) return event;
  const sinceMin = (fix.at - (byPresentClock(event, event.markedAt) ?? fix.at)) / 60_000;
  return {
    ...event,
    latitude: mark.lat + fix.lat - reckoned.lat,
    longitude: foldLongitude(mark.lng + longitudeDifference(reckoned.lng, fix.lng)),
    accuracyM: (fix.accuracyM ?? 0) + METRES_PER_NM * uncertaintyNm(Math.max(0, sinceMin)),
    fixAt: null,
  };
}

const sailedM = (from: number, to: number) => FAST_MPS * (Math.abs(to - from) / 1000 || 0);

/** How far from the mark the boat may have been at the alarm: as far as its position is rough, and as it has sailed. */
const roughnessM = ({ accuracyM, triggeredAt, markedAt }: MobEvent) =>
  (accuracyM ?? 0) + sailedM(Date.parse(triggeredAt ?? ''), Date.parse(markedAt ?? ''));

/**
 * The event with its mark at a position that is surer than the one it has; null when there is none. A computer's first
 * word of its place may be miles off, and the right one comes seconds later.
 */
export function withSurerMark(event: MobEvent, position: BoatPlace | null): MobEvent | null {
  if (!position) return null;
  const marked = withMark(event, position);
  if (isWaiting(event)) return marked;
  const isWhole = markOf(event) && event.triggeredAt && event.markedAt;
  const knownM = isWhole ? roughnessM(event) : 0;
  return knownM > FINE_ACCURACY_M && roughnessM(marked) < knownM / 2 ? marked : null;
}

/**
 * How far from the mark the fall may have been. When nobody pressed the button, that was some time since the watchkeeper's
 * last check-in.
 */
export function doubtAbout(event: MobEvent): MarkDoubt {
  const mark = markOf(event);
  const { checkIn, accuracyM } = event;
  const seenAt = checkIn && markOf(checkIn);
  const sinceCheckInM =
    !checkIn || !mark
      ? 0
      : seenAt
        ? haversineMeters(seenAt.lat, seenAt.lng, mark.lat, mark.lng)
        : sailedM(Date.parse(checkIn.at), Date.parse(event.markedAt ?? ''));
  const metres = Math.max((accuracyM ?? 0) + sinceCheckInM, roughnessM(event));
  return {
    metres: metres > FINE_ACCURACY_M ? metres : 0,
    seconds: checkIn
      ? Math.max(0, Date.parse(event.triggeredAt ?? '') - Date.parse(checkIn.at)) / 1000 || 0
      : 0,
  };
}

export interface MobSearch {
  /** Null when a damaged record has lost its time. */
  elapsedSec: number | null;
  /** From the boat to the mark; null without either of them. */
  distanceM: number | null;
  /** Null also while the boat is at the mark. */
  bearingDeg: number | null;
  drift: DriftDatum | null;
  searchPattern: readonly SearchPatternPoint[] | null;
}

/** Where to look at a moment. */
export function searchFor(
  event: MobEvent,
  boat: LatLng | null,
  current: DriftInputs['current'],
  pattern: SearchPatternConfig | null,
  now: number,
): MobSearch {
  const mark = markOf(event);
  const elapsedSec =
    event.triggeredAt &&
    Math.max(0, Math.floor((now - event.clockSetMs - Date.parse(event.triggeredAt)) / 1000));
  const known = typeof elapsedSec === 'number';
  const drift =
    mark && known
      ? computeDriftDatum(
          mark,
          elapsedSec,
          { category: event.sarCategory, wind: windOf(event.wind), current },
          doubtAbout(event),
        )
      : null;
  const datum = drift && { lat: drift.datumLat, lng: drift.datumLng };
  const distanceM = mark && boat && haversineMeters(boat.lat, boat.lng, mark.lat, mark.lng);
  return {
    elapsedSec: known ? elapsedSec : null,
    distanceM,
    bearingDeg: mark && boat && distanceM ? initialBearingDeg(boat.lat, boat.lng, mark.lat, mark.lng) : null,
    drift,
    searchPattern: datum && pattern && searchPatternWaypoints(datum, pattern),
  };
}
