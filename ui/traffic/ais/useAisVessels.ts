import { create } from 'zustand';
import { angleBetween } from '../../../common/angles';
import { haversineNm, type LatLng, legCourseDeg, legLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { byNewClock, whenClockIsSet } from '../../core/session/whenClockIsSet';
import { realPosition } from '../../onboard/ship/openBoat';
import { WATCH_NM } from './aisBoxes';
import { type AisReception, afterReport, afterSilence, lastTime, NOTHING_HEARD } from './aisReception';
import { AIS_FADED_AGE_MS, AIS_STALE_AGE_MS, type AisTarget, distressBeacon } from './aisTarget';
import { isOwnMmsi } from './ownMmsi';
import { demonstrationShips } from './simulatedAisTargets';

export type AisMovement = Pick<AisTarget, 'lat' | 'lng' | 'cog' | 'sog' | 'heading' | 'timestamp'>;
export type AisIdentity = Pick<AisTarget, 'name' | 'vesselType' | 'state'>;

interface AisVessels extends AisReception {
  /** Ships heard in the last minutes, from all sources; a demonstration's ships while one runs. */
  targets: readonly AisTarget[];
  /** Ships near the boat that fell silent in the last hour and aren't among `targets` any more. She may still run into one. */
  silent: readonly AisTarget[];
  /** Real distress beacons, also during a demonstration. */
  beacons: readonly AisTarget[];
}

/** The ships round the boat. Updated every two seconds at most. */
export const useAisVessels = create<AisVessels>()(() => ({
  targets: [],
  silent: [],
  beacons: [],
  ...NOTHING_HEARD,
}));

interface TrackPoint extends LatLng {
  timestamp: number;
}

interface Vessel {
  identity: AisIdentity;
  /** Null until its position is heard. */
  movement: AisMovement | null;
  track: TrackPoint[];
  lastHeardAt: number;
  /** When the boat's own receiver last heard its position, in monotonic milliseconds. */
  receivedAtMs: number;
  /** It was on a dangerous course since its last report, whether or not the alarm has sounded for it. */
  isAlarmed: boolean;
}

const AIS_TRACK_MAX_POINTS = 30;
const AIS_TRACK_MIN_INTERVAL_MS = 15_000;
/** Time between two updates of the store. Meanwhile a ship moves only a pixel or two, even on the closest chart. */
const PUBLISH_MS = 2000;
const SWEEP_MS = 5000;
/** Time after which a silent ship is forgotten. Longer than for positions, because names are sent every few minutes only. */
const FORGET_MS = HOUR_MS;

// What all sources have reported in the last hour. `publishAisVessels` copies it to the store.
const vessels = new Map<number, Vessel>();
let reception = NOTHING_HEARD;
let isUnpublished = false;

/** Past positions of a ship, the oldest first. */
export const aisTrack = (mmsi: number): readonly TrackPoint[] => vessels.get(mmsi)?.track ?? [];

/**
 * Records that AIS works near the boat. Called for every report, also those of buoys and shore stations. Distant reports are
 * ignored, because an internet service covers other oceans too.
 */
export function recordAisReception(reportedAt: number, position: LatLng, isOwnTransponder: boolean): void {
  const boat = realPosition();
  if (!boat || haversineNm(boat.lat, boat.lng, position.lat, position.lng) > WATCH_NM) return;
  const before = reception;
  reception = afterReport(before, reportedAt, isOwnTransponder, boat, Date.now());
  if (reception !== before) isUnpublished = true;
}

function vesselOf(mmsi: number): Vessel {
  const vessel = vessels.get(mmsi) ?? {
    identity: { name: '', vesselType: 0, state: null },
    movement: null,
    track: [],
    lastHeardAt: Date.now(),
    receivedAtMs: Number.NEGATIVE_INFINITY,
    isAlarmed: false,
  };
  vessels.set(mmsi, vessel);
  return vessel;
}

/** Updates a ship's name, type or state. Fields that are left out stay as they were. */
export function updateAisIdentity(mmsi: number, identity: Partial<AisIdentity>): void {
  const vessel = vesselOf(mmsi);
  vessel.lastHeardAt = Date.now();
  vessel.identity = { ...vessel.identity, ...identity };
  isUnpublished = true;
}

/** The longest interval at which ships report: at anchor, and small craft below two knots. */
const LONGEST_INTERVAL_MS = 3 * 60_000;

/**
 * Updates a ship's position and movement. Reports from the internet can be a minute late, so they count only for ships that the
 * boat's own receiver doesn't hear. Otherwise the newest report wins.
 */
export function updateAisMovement(mmsi: number, movement: AisMovement, isFromInternet = false): void {
  const vessel = vesselOf(mmsi);
  const now = Date.now();
  const { timestamp, lat, lng } = movement;
  if (isFromInternet) {
    const isReceived = performance.now() - vessel.receivedAtMs <= LONGEST_INTERVAL_MS;
    const isSamePlace = lat === vessel.movement?.lat && lng === vessel.movement.lng;
    // Some services repeat the last record of a ship that they don't hear any more, with a new time.
    if (isReceived || (isSamePlace && (movement.sog ?? 0) >= AT_REST_KN)) return;
  }
  if (timestamp < lastTime(vessel.movement?.timestamp ?? null, now)) return;
  if (!isFromInternet) vessel.receivedAtMs = performance.now() - Math.max(0, now - timestamp);
  vessel.lastHeardAt = now;
  vessel.movement = movement;
  vessel.isAlarmed = false;
  const lastPoint = vessel.track.at(-1);
  if (!lastPoint || Math.abs(timestamp - lastPoint.timestamp) >= AIS_TRACK_MIN_INTERVAL_MS)
    vessel.track = [...vessel.track, { lat, lng, timestamp }].slice(-AIS_TRACK_MAX_POINTS);
  isUnpublished = true;
}

/** Keeps ships on a dangerous course on the chart for an hour after their last report, instead of ten minutes. */
export function keepAlarmedShips(mmsis: Iterable<number>): void {
  for (const mmsi of mmsis) {
    const vessel = vessels.get(mmsi);
    if (vessel) vessel.isAlarmed = true;
  }
}

/** Publishes the ships to `useAisVessels`, and drops those not heard for too long. Returns the clean-up. */
export function publishAisVessels(): () => void {
  let publishedAt = 0;
  let wasDemonstration = false;
  const timer = setInterval(() => {
    const now = Date.now();
    const demonstrated = demonstrationShips(now);
    const isSweepDue = Math.abs(now - publishedAt) >= SWEEP_MS && vessels.size > 0;
    if (!demonstrated && !wasDemonstration && !isUnpublished && !isSweepDue) return;
    wasDemonstration = demonstrated !== null;
    publishedAt = now;
    isUnpublished = false;
    const { targets, silent } = presentShips(now);
    recordKnownShips();
    reception = afterSilence(reception, targets, realPosition(), now);
    const beacons = targets.filter(({ mmsi }) => distressBeacon(mmsi));
    useAisVessels.setState({
      targets: demonstrated ?? targets,
      silent: demonstrated ? [] : silent,
      beacons,
      ...reception,
    });
  }, PUBLISH_MS);
  const unsubscribe = whenClockIsSet(convertTimes);
  return () => {
    clearInterval(timer);
    unsubscribe();
  };
}

/** Converts the times of all reports after the clock was set. Otherwise each ship would be missing until its next report. */
function convertTimes(byMs: number) {
  const now = Date.now();
  // After the clock was set back, only the times noted before lie in the future.
  const convert = (timeMs: number) => (byMs < 0 && timeMs <= now ? timeMs : byNewClock(timeMs, byMs, now));
  const converted = <T extends { timestamp: number }>(record: T): T => ({
    ...record,
    timestamp: convert(record.timestamp),
  });
  for (const vessel of vessels.values()) {
    vessel.lastHeardAt = convert(vessel.lastHeardAt);
    vessel.movement &&= converted(vessel.movement);
    vessel.track = vessel.track.map(converted);
  }
  isUnpublished = true;
}

/**
 * Records the reception of all known ships again. Their reports can arrive before the boat's position, without which
 * `recordAisReception` can't tell whether they are near.
 */
function recordKnownShips() {
  for (const [mmsi, { movement }] of vessels)
    if (movement) recordAisReception(movement.timestamp, movement, isOwnMmsi(mmsi));
}

/**
 * Age at which a position is dropped. The last position of a distress beacon is kept longer, because the search for people
 * starts there.
 */
const staleAgeMs = (mmsi: number, { isAlarmed }: Vessel) =>
  distressBeacon(mmsi) || isAlarmed ? FORGET_MS : AIS_STALE_AGE_MS;

function presentShips(now: number): Pick<AisVessels, 'targets' | 'silent'> {
  const targets: AisTarget[] = [];
  const silent: AisTarget[] = [];
  const boat = realPosition();
  for (const [mmsi, vessel] of vessels) {
    const { identity, lastHeardAt } = vessel;
    if (Math.abs(now - lastHeardAt) > FORGET_MS) vessels.delete(mmsi);
    const movement = knownMovement(vessel, now);
    const ageMs = Math.abs(now - (movement?.timestamp ?? 0));
    if (!movement || ageMs > FORGET_MS || isOwnMmsi(mmsi)) continue;
    const target = { mmsi, ...identity, ...movement, liesStill: liesStill(vessel, movement) };
    if (ageMs <= staleAgeMs(mmsi, vessel)) targets.push(target);
    else if (boat && haversineNm(boat.lat, boat.lng, target.lat, target.lng) <= WATCH_NM) silent.push(target);
  }
  return { targets, silent };
}

/** Course and speed made good are computed over this time: longer than a yaw, and short enough to show a turn. */
const MADE_GOOD_MS = 60_000;
/** A larger difference from the last report shows that the ship had just turned. */
const TURNED_DEG = 8;

/**
 * A ship's last report, with the course and speed made good where that is better. Some transponders send no course or speed. And
 * a silent ship is reckoned for up to an hour: the yawing in a single report would put it half a mile off.
 */
function knownMovement({ movement, track }: Vessel, now: number): AisMovement | null {
  if (!movement) return null;
  const { cog, sog, timestamp } = movement;
  if (cog === null || sog === null) {
    const made = madeGood(track, movement);
    const speed = sog ?? made?.sog ?? null;
    const courseMade = (speed ?? 0) >= AT_REST_KN ? made?.cog : null; // at rest it would be an error of the receiver
    return { ...movement, sog: speed, cog: cog ?? courseMade ?? null };
  }
  if (now - timestamp <= AIS_FADED_AGE_MS || sog < AT_REST_KN) return movement;
  const made = madeGood(track, movement);
  return made && angleBetween(made.cog, cog) < TURNED_DEG ? { ...movement, ...made } : movement;
}

/** Course and speed made good over the last minute before a report; null while the track is shorter. */
function madeGood(track: readonly TrackPoint[], to: AisMovement): { cog: number; sog: number } | null {
  const from = track.findLast(({ timestamp }) => to.timestamp - timestamp >= MADE_GOOD_MS);
  if (!from) return null;
  return {
    cog: legCourseDeg(from, to),
    sog: (legLengthNm(from, to) * HOUR_MS) / (to.timestamp - from.timestamp),
  };
}

const AT_REST = ['moored', 'anchored', 'aground'];
/** Speed from which a ship isn't at rest, even if it reports a state of rest: its crew has forgotten to change the state. */
const AT_REST_KN = 1;
/** A ship that has stayed within this distance, 50 m, hasn't left its berth or anchorage. */
const BERTH_NM = 0.027;

/**
 * Whether a ship is moored or at anchor. GPS receivers at rest report up to half a knot, so a slow ship counts as lying still
 * until it has left its place.
 */
function liesStill({ identity, track }: Vessel, { lat, lng, sog }: AisMovement): boolean {
  if ((sog ?? 0) >= AT_REST_KN) return false;
  return (
    AT_REST.includes(identity.state ?? '') ||
    track.every((point) => haversineNm(point.lat, point.lng, lat, lng) < BERTH_NM)
  );
}
