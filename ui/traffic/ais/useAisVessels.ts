import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { AIS_STALE_AGE_MS, type AisTarget } from './aisTarget';
import { isOwnMmsi } from './ownMmsi';
import { demonstratedShips } from './simulatedAisTargets';

export type AisMovement = Pick<AisTarget, 'lat' | 'lng' | 'cog' | 'sog' | 'heading' | 'timestamp'>;
export type AisIdentity = Pick<AisTarget, 'name' | 'vesselType' | 'state'>;

interface AisVessels {
  /** All ships heard of in the last minutes, by any source. A new list at most once a second. */
  targets: readonly AisTarget[];
  /** When any transponder was last heard, the own one too: from then on silence means that nobody is near. */
  heardAt: number | null;
  /** Since when there was no silence of an hour: a ship that has just begun to listen doesn't know the others yet. */
  heardSince: number | null;
}

export const useAisVessels = create<AisVessels>()(() => ({ targets: [], heardAt: null, heardSince: null }));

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
const TELL_MS = 1000;
const SWEEP_MS = 5000;
/** Names are told every few minutes, so they outlast the positions. */
const FORGET_MS = HOUR_MS;

const vessels = new Map<number, Known>();
let heardAt: number | null = null;
let heardSince: number | null = null;
let isChanged = false;

/** Where a ship was, the oldest position first. */
export const aisTrack = (mmsi: number): readonly TrackPoint[] => vessels.get(mmsi)?.track ?? [];

/** Any sign of a transponder. */
export function hearAis(at: number): void {
  if (at <= (heardAt ?? 0) && at < Date.now()) return;
  if (heardAt === null || Math.abs(at - heardAt) > HOUR_MS) heardSince = at;
  heardAt = at;
  isChanged = true;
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
  hearAis(timestamp);
}

/** Tells the views of what was heard, and forgets what is too old, until the answer is called. */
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
    useAisVessels.setState({ targets: demonstrated ?? presentTargets(now), heardAt, heardSince });
  }, TELL_MS);
  return () => clearInterval(timer);
}

function presentTargets(now: number): AisTarget[] {
  const targets: AisTarget[] = [];
  for (const [mmsi, { identity, movement, at }] of vessels) {
    if (Math.abs(now - at) > FORGET_MS) vessels.delete(mmsi);
    else if (movement && Math.abs(now - movement.timestamp) <= AIS_STALE_AGE_MS && !isOwnMmsi(mmsi))
      targets.push({ mmsi, ...identity, ...movement });
  }
  return targets;
}
