import { create } from 'zustand';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { realPosition } from '../../onboard/ship/openBoat';
import { WATCH_NM } from './aisBoxes';
import { AIS_STALE_AGE_MS, type AisTarget, distressBeacon, reckonedOn } from './aisTarget';
import { isOwnMmsi } from './ownMmsi';
import { demonstratedShips } from './simulatedAisTargets';

export type AisMovement = Pick<AisTarget, 'lat' | 'lng' | 'cog' | 'sog' | 'heading' | 'timestamp'>;
export type AisIdentity = Pick<AisTarget, 'name' | 'vesselType' | 'state'>;

interface AisVessels {
  /** All ships heard of in the last minutes, by any source. Updated every two seconds at most. */
  targets: readonly AisTarget[];
  /** Distress beacons that are really heard, also while a demonstration shows other ships. */
  beacons: readonly AisTarget[];
  /** When any other transponder near the boat was last heard: from then on silence means that nobody is near. */
  heardAt: number | null;
  /** When the own transponder was. It speaks also while its receiver is deaf. */
  ownHeardAt: number | null;
  /** Since when there was no silence of an hour: a ship that has just begun to listen doesn't know the others yet. */
  heardSince: number | null;
  /** Since when nobody is heard, although a ship under way must still be near: that is no clear sea, but a deaf receiver. */
  silentSince: number | null;
}

export const useAisVessels = create<AisVessels>()(() => ({
  targets: [],
  beacons: [],
  heardAt: null,
  ownHeardAt: null,
  heardSince: null,
  silentSince: null,
}));

interface TrackPoint extends LatLng {
  timestamp: number;
}

interface Known {
  identity: AisIdentity;
  /** When any of it was last told. */
  at: number;
  movement: AisMovement | null;
  track: TrackPoint[];
}

const AIS_TRACK_MAX_POINTS = 30;
const AIS_TRACK_MIN_INTERVAL_MS = 15_000;
/** In two seconds a ship moves a pixel or two on the closest chart. */
const TELL_MS = 2000;
const SWEEP_MS = 5000;
/** Names are told every few minutes, so they outlast the positions. */
const FORGET_MS = HOUR_MS;

const vessels = new Map<number, Known>();
let heardAt: number | null = null;
/** Where the boat was then. */
let heardFrom: LatLng | null = null;
let ownHeardAt: number | null = null;
let heardSince: number | null = null;
let silentSince: number | null = null;
let isChanged = false;

/** Where a ship was, the oldest position first. */
export const aisTrack = (mmsi: number): readonly TrackPoint[] => vessels.get(mmsi)?.track ?? [];

/** Any sign of a transponder. A service that tells of another ocean's ships says nothing of the sea round the boat. */
export function hearAis(at: number, place: LatLng, isOwn: boolean): void {
  const boat = realPosition();
  if (!boat || haversineNm(boat.lat, boat.lng, place.lat, place.lng) > WATCH_NM) return;
  const before = isOwn ? ownHeardAt : heardAt;
  if (at <= (before ?? 0) && at < Date.now()) return;
  isChanged = true;
  if (isOwn) {
    ownHeardAt = at;
    return;
  }
  if (heardAt === null || Math.abs(at - heardAt) > HOUR_MS) heardSince = at;
  heardAt = at;
  heardFrom = boat;
}

/** Ships under way tell of themselves every half minute, a polled service every two. */
const SILENCE_MS = 4 * 60_000;
/** Distance within which every ship is heard. */
export const SURELY_HEARD_NM = 6;
const UNDER_WAY_KN = 2;

/** The server tells of its ships also before the boat's place is known. */
function hearKeptShips() {
  for (const [mmsi, { movement }] of vessels)
    if (movement) hearAis(movement.timestamp, movement, isOwnMmsi(mmsi));
}

/** Moored ships fall silent one after the other, or together behind a headland: that proves nothing. */
function findSilence(targets: readonly AisTarget[], now: number) {
  const boat = realPosition();
  // What was heard in one sea says nothing of another, where a deceived receiver takes the boat to be.
  if (boat && heardFrom && haversineNm(boat.lat, boat.lng, heardFrom.lat, heardFrom.lng) > WATCH_NM)
    [heardAt, heardFrom] = [null, null];
  if (heardAt === null || now - heardAt < SILENCE_MS) silentSince = null;
  else if (boat) {
    const isMissed = targets.some((target) => {
      if ((target.sog ?? 0) <= UNDER_WAY_KN || now - target.timestamp > AIS_STALE_AGE_MS) return false;
      const { lat, lng } = reckonedOn(target, now);
      return haversineNm(boat.lat, boat.lng, lat, lng) <= SURELY_HEARD_NM;
    });
    if (isMissed) silentSince = heardAt;
  }
}

function known(mmsi: number): Known {
  const vessel = vessels.get(mmsi) ?? {
    identity: { name: '', vesselType: 0, state: null },
    at: Date.now(),
    movement: null,
    track: [],
  };
  vessels.set(mmsi, vessel);
  return vessel;
}

/** Who a ship is. What isn't told stays as it was. */
export function hearAisIdentity(mmsi: number, told: Partial<AisIdentity>): void {
  const vessel = known(mmsi);
  vessel.at = Date.now();
  vessel.identity = { ...vessel.identity, ...told };
  isChanged = true;
}

/** Where a ship is. The newest report wins, whoever heard it. */
export function hearAisMovement(mmsi: number, movement: AisMovement): void {
  const vessel = known(mmsi);
  const now = Date.now();
  const { timestamp, lat, lng } = movement;
  // What is heard just now always counts: this computer's clock may have been set back.
  if (timestamp < now && timestamp < (vessel.movement?.timestamp ?? 0)) return;
  vessel.at = now;
  vessel.movement = movement;
  const last = vessel.track.at(-1);
  if (!last || Math.abs(timestamp - last.timestamp) >= AIS_TRACK_MIN_INTERVAL_MS)
    vessel.track = [...vessel.track, { lat, lng, timestamp }].slice(-AIS_TRACK_MAX_POINTS);
  isChanged = true;
}

/** Publishes what was heard to the views, and drops what is too old. Returns the clean-up. */
export function keepAisVessels(): () => void {
  let toldAt = 0;
  let wasDemonstration = false;
  const timer = setInterval(() => {
    const now = Date.now();
    const demonstrated = demonstratedShips(now);
    const isDue = Math.abs(now - toldAt) >= SWEEP_MS && vessels.size > 0;
    if (!demonstrated && !wasDemonstration && !isChanged && !isDue) return;
    wasDemonstration = demonstrated !== null;
    toldAt = now;
    isChanged = false;
    const targets = presentTargets(now);
    hearKeptShips();
    findSilence(targets, now);
    const beacons = targets.filter(({ mmsi }) => distressBeacon(mmsi));
    useAisVessels.setState({
      targets: demonstrated ?? targets,
      beacons,
      heardAt,
      ownHeardAt,
      heardSince,
      silentSince,
    });
  }, TELL_MS);
  return () => clearInterval(timer);
}

let held: Pick<ReadonlySet<number>, 'has'> = new Set();

/** These stay, heard or not: an alarm stands for them. */
export function holdAisVessels(mmsis: Pick<ReadonlySet<number>, 'has'>): void {
  held = mmsis;
}

/** Whoever calls for help and falls silent is still looked for where he was. */
const staleAge = (mmsi: number) => (distressBeacon(mmsi) || held.has(mmsi) ? FORGET_MS : AIS_STALE_AGE_MS);

const AT_REST = ['moored', 'anchored', 'aground'];
/** A ship that makes more has forgotten to change its state. */
const AT_REST_KN = 1;
const BERTH_NM = 0.027;

/** At berth and at anchor receivers report up to half a knot. Who makes so little way lies still until it has moved. */
function liesStill({ identity, movement, track }: Known): boolean {
  if (!movement || movement.sog === null || movement.sog >= AT_REST_KN) return false;
  const { lat, lng } = movement;
  return (
    AT_REST.includes(identity.state ?? '') ||
    track.every((point) => haversineNm(point.lat, point.lng, lat, lng) < BERTH_NM)
  );
}

function presentTargets(now: number): AisTarget[] {
  const targets: AisTarget[] = [];
  for (const [mmsi, vessel] of vessels) {
    const { identity, movement, at } = vessel;
    if (Math.abs(now - at) > FORGET_MS) vessels.delete(mmsi);
    else if (movement && Math.abs(now - movement.timestamp) <= staleAge(mmsi) && !isOwnMmsi(mmsi))
      targets.push({ mmsi, ...identity, ...movement, liesStill: liesStill(vessel) });
  }
  return targets;
}
