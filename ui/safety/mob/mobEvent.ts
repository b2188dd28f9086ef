import * as v from 'valibot';
import { mayBeInshore } from '../../../common/land/territorialWaters';
import {
  foldLongitude,
  haversineMeters,
  initialBearingDeg,
  type LatLng,
  longitudeDifference,
  METRES_PER_NM,
} from '../../../common/sphere';
import { driftBy, uncertaintyNm } from '../../course/reckoning/deadReckoning';
import { FAST_MPS } from '../../onboard/ship/boatNow';
import { FINE_ACCURACY_M } from '../formats';
import type { BoatPlace, SharedError } from './boatPlace';
import {
  computeDriftDatum,
  type DriftDatum,
  type MarkUncertainty,
  type MeanCurrent,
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
const degrees = (limit: number) => orNull(v.pipe(v.number(), v.minValue(-limit), v.maxValue(limit)));

/** A watchkeeper's last sign of being on board: where the boat was, and when. */
export const CheckIn = v.object({ latitude: degrees(90), longitude: degrees(180), at: isoTime });
export type CheckIn = v.InferOutput<typeof CheckIn>;

/**
 * Stored record of a person overboard. Invalid fields become null, so that the rest of the record can still be used.
 *
 * The mark may be away from where the person fell, for three reasons that `uncertaintyOf` combines: the error of the measured
 * position (`accuracyM`), the distance sailed between this measurement and the alarm (added by `markErrorM`), and, if the watch
 * timer gave the alarm, the distance sailed since the watchkeeper's last check-in (`sailedSinceCheckInM`).
 */
export const MobEvent = v.object({
  /** The mark: the boat's position at the alarm. Null until a position is known. */
  latitude: degrees(90),
  longitude: degrees(180),
  /** Metres; null when unknown. */
  accuracyM: orNull(v.number()),
  /** When the alarm was given. */
  triggeredAt: orNull(isoTime),
  /**
   * Time at which the mark's position was measured. Usually this is just before the alarm; it is later if the boat's position was
   * unknown or rough at first.
   */
  markedAt: orNull(isoTime),
  /** If the mark is by dead reckoning, the time of the last satellite fix; else null. */
  fixAt: orNull(isoTime),
  /** Total clock adjustment since the alarm, negative if set back. `correctedTimeMs` adds it to this record's times. */
  clockSetMs: v.optional(v.fallback(v.number(), 0), 0),
  sarCategory: v.optional(v.fallback(v.picklist(SAR_OBJECT_CATEGORIES), 'piwUnknown'), 'piwUnknown'),
  /** Mean wind over the time in the water: where it blows to, in knots east and north, and how long it was measured. */
  wind: orNull(v.object({ east: v.number(), north: v.number(), seconds: v.number() })),
  /** Set if the watch timer gave the alarm: the fall was some time between this check-in and the alarm. */
  checkIn: orNull(CheckIn),
});
export type MobEvent = v.InferOutput<typeof MobEvent>;

/** The event's mark; null while it has none. */
export function markOf({ latitude, longitude }: Pick<MobEvent, 'latitude' | 'longitude'>): LatLng | null {
  return latitude === null || longitude === null ? null : { lat: latitude, lng: longitude };
}

/** Whether the next known position will become the mark. False for a damaged record that has lost its mark. */
export const isAwaitingPosition = ({ latitude, triggeredAt, markedAt }: MobEvent) =>
  latitude === null && triggeredAt !== null && markedAt === null;

/** A time of the record in epoch milliseconds, corrected if the clock was set since the alarm. */
export const correctedTimeMs = ({ clockSetMs }: MobEvent, time: string | null): number | null =>
  time === null ? null : Date.parse(time) + clockSetMs;

/** The event with its mark at the boat's position. */
export function withMark(event: MobEvent, { lat, lng, at, accuracyM, fixAt }: BoatPlace): MobEvent {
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

/** What the mark's error has in common with the boat's own position, while both are reckoned from the same fix. */
export function sharedErrorOf(event: MobEvent | null): SharedError | null {
  const fixAt = event && correctedTimeMs(event, event.fixAt);
  return fixAt == null ? null : { fixAt, accuracyM: event?.accuracyM ?? 0 };
}

/**
 * Corrects a mark that was made by dead reckoning, once there is a satellite fix: moves it by the difference between the fix and
 * the reckoned position. So it also drifts with the current, like the person.
 *
 * If heading or speed was unknown since the alarm, the reckoning has stood still, and the difference is the boat's own way. Then
 * the mark is moved by the share sailed before the alarm: to the boat's place between the two fixes at that time.
 */
export function withReckoningCorrected(event: MobEvent, reckoned: BoatPlace, fix: BoatPlace): MobEvent {
  const mark = markOf(event);
  if (!mark) return event;
  const hasStoodStill = reckoned.lat === mark.lat && reckoned.lng === mark.lng;
  const errorM = Math.max(0, (event.accuracyM ?? 0) - METRES_PER_NM * uncertaintyNm(0)); // what it had grown by
  const errorSinceM = reckoned.accuracyM ?? 0;
  const share = hasStoodStill && errorSinceM > 0 ? errorM / (errorM + errorSinceM) : 1;
  return {
    ...event,
    latitude: mark.lat + share * (fix.lat - reckoned.lat),
    longitude: foldLongitude(mark.lng + share * longitudeDifference(reckoned.lng, fix.lng)),
    // Between the fixes: the farthest from there that both errors allow.
    accuracyM: (fix.accuracyM ?? 0) + (hasStoodStill ? 2 * share : 1) * errorSinceM,
    fixAt: null,
  };
}

/** Distance that a fast boat can sail between two times, in epoch milliseconds; 0 when one of them is unknown. */
const farthestSailedM = (from: number, to: number) => FAST_MPS * (Math.abs(to - from) / 1000 || 0);

/**
 * Maximum distance between the mark and the boat's position at the alarm: the error of the mark's position, and the
 * distance that the boat may have sailed between the two times.
 */
const markErrorM = ({ accuracyM, triggeredAt, markedAt }: MobEvent) =>
  (accuracyM ?? 0) + farthestSailedM(Date.parse(triggeredAt ?? ''), Date.parse(markedAt ?? ''));

/**
 * The event with its mark at this position, if it had no mark, or a rough one whose error this halves; else null. A computer's
 * first position may be guessed from the network, miles off, and be followed seconds later by a satellite fix.
 */
export function withMoreAccurateMark(event: MobEvent, position: BoatPlace | null): MobEvent | null {
  if (!position) return null;
  const marked = withMark(event, position);
  if (isAwaitingPosition(event)) return marked;
  const isComplete = markOf(event) && event.triggeredAt && event.markedAt;
  const errorM = isComplete ? markErrorM(event) : 0;
  return errorM > FINE_ACCURACY_M && markErrorM(marked) < errorM / 2 ? marked : null;
}

/**
 * Uncertainty of where and when the person fell. If the watch timer gave the alarm, the fall can have been at any time
 * since the watchkeeper's last check-in.
 */
export function uncertaintyOf(event: MobEvent): MarkUncertainty {
  const { checkIn, accuracyM, triggeredAt } = event;
  const metres = Math.max((accuracyM ?? 0) + sailedSinceCheckInM(event), markErrorM(event));
  const sinceCheckInMs = checkIn ? Date.parse(triggeredAt ?? '') - Date.parse(checkIn.at) : 0;
  return {
    metres: metres > FINE_ACCURACY_M ? metres : 0,
    seconds: Math.max(0, sinceCheckInMs) / 1000 || 0, // 0 also for a damaged time, which is NaN
  };
}

/**
 * Distance between the positions of the last check-in and the mark; if the first is unknown, the distance that a fast
 * boat could have sailed between the two times.
 */
function sailedSinceCheckInM(event: MobEvent): number {
  const { checkIn, markedAt } = event;
  const mark = markOf(event);
  if (!checkIn || !mark) return 0;
  const position = markOf(checkIn);
  if (!position) return farthestSailedM(Date.parse(checkIn.at), Date.parse(markedAt ?? ''));
  return haversineMeters(position.lat, position.lng, mark.lat, mark.lng);
}

/** The way back to the mark, and where to search. */
export interface MobSearch {
  /** Time in the water; null when a damaged record has lost the time of the alarm. */
  elapsedSec: number | null;
  /** From the boat to the mark; null while one of them is unknown. */
  distanceM: number | null;
  /** Null also while the boat is at the mark. */
  bearingDeg: number | null;
  drift: DriftDatum | null;
  /** How far the mark may be off on the chart. The search area is smaller while mark and boat share an error. */
  markErrorM: number;
  searchPattern: readonly SearchPatternPoint[] | null;
}

/**
 * Where to search at the time `now`, and how to get there. While mark and boat are both reckoned, only what the boat's own
 * position has lost since the alarm makes the area larger.
 */
export function searchFor(
  event: MobEvent,
  boat: (LatLng & Partial<Pick<BoatPlace, 'accuracyM'>>) | null,
  current: MeanCurrent | null,
  pattern: SearchPatternConfig | null,
  now: number,
): MobSearch {
  const mark = markOf(event);
  const triggeredMs = correctedTimeMs(event, event.triggeredAt);
  const elapsedSec = triggeredMs === null ? null : Math.max(0, Math.floor((now - triggeredMs) / 1000));
  const uncertainty = uncertaintyOf(
    event.fixAt && boat ? { ...event, accuracyM: boat.accuracyM ?? null } : event,
  );
  const drift =
    mark && elapsedSec !== null
      ? computeDriftDatum(
          mark,
          elapsedSec,
          {
            category: event.sarCategory,
            wind: windOf(event.wind),
            current: current ?? { upToKn: driftBy(null, mayBeInshore(mark)).errorKn },
          },
          uncertainty,
        )
      : null;
  const datum = drift && { lat: drift.datumLat, lng: drift.datumLng };
  const distanceM = mark && boat && haversineMeters(boat.lat, boat.lng, mark.lat, mark.lng);
  return {
    elapsedSec,
    distanceM,
    bearingDeg: mark && boat && distanceM ? initialBearingDeg(boat.lat, boat.lng, mark.lat, mark.lng) : null,
    drift,
    markErrorM: (drift?.uncertaintyM ?? 0) + uncertaintyOf(event).metres - uncertainty.metres,
    searchPattern: datum && pattern && searchPatternWaypoints(datum, pattern),
  };
}
