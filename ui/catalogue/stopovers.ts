import { RAD } from '../../common/angles';
import {
  EARTH_RADIUS_NM,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  pathLengthNm,
} from '../../common/sphere';
import type { CountryGuide, PortOfEntry } from '../countries/destinations';

export const DEFAULT_MAX_DAILY_NM = 120;
export const STOPOVER_SPEED_KN = 6;

/** From either end of the leg, and from the stop before. */
const STOPOVER_MIN_END_DISTANCE_NM = 30;
const MAX_ENTRY_PORT_CROSS_TRACK_NM = 60;
/** By a port the leg may be so many times as long. */
const MAX_DETOUR = 1.4;

export interface EntryPort extends PortOfEntry {
  country: CountryGuide;
}

/** A port of entry near a leg, as the crow flies. */
export interface StopoverCandidate {
  port: EntryPort;
  distFromPrev: number;
}

export interface SuggestedStop {
  port: EntryPort;
  /** Whole miles by water, from the departure or the stop before. */
  distanceFromPrev: number;
  /** Days at sea since the passage began, without those in port. */
  legDay: number;
}

export interface StopoverPlan {
  totalDistance: number;
  suggestedStops: readonly SuggestedStop[];
  /** Of the stops; the whole way without any. */
  avgLegDistance: number;
}

/** Miles by water; null where no way leads there. */
export type MilesByWater = (from: LatLng, to: LatLng) => Promise<number | null>;

const milesBetween = (from: LatLng, to: LatLng) => haversineNm(from.lat, from.lng, to.lat, to.lng);

/** Miles off the great circle through a leg's ends. */
export function crossTrackDistanceNm(at: LatLng, from: LatLng, to: LatLng): number {
  const turn =
    initialBearingDeg(from.lat, from.lng, at.lat, at.lng) -
    initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
  const offAngle = Math.asin(Math.sin(milesBetween(from, at) / EARTH_RADIUS_NM) * Math.sin(turn * RAD));
  return Math.abs(offAngle * EARTH_RADIUS_NM);
}

export function findPortsOfEntryAlongLeg(
  from: LatLng,
  to: LatLng,
  ports: readonly EntryPort[],
): StopoverCandidate[] {
  const direct = milesBetween(from, to);
  return ports.flatMap((port) => {
    const [distFromPrev, toEnd] = [milesBetween(from, port), milesBetween(port, to)];
    const isNear =
      distFromPrev + toEnd <= MAX_DETOUR * direct &&
      Math.min(distFromPrev, toEnd) >= STOPOVER_MIN_END_DISTANCE_NM &&
      crossTrackDistanceNm(port, from, to) <= MAX_ENTRY_PORT_CROSS_TRACK_NM;
    return isNear ? [{ port, distFromPrev }] : [];
  });
}

interface Reached {
  port: EntryPort;
  nm: number;
}

/** Chooses ports for the nights of a leg, spaced as evenly as they allow. One counts only by its way over water. */
async function stopsOnLeg(
  from: LatLng,
  to: LatLng,
  ports: readonly EntryPort[],
  maxDailyNm: number,
  milesByWater: MilesByWater,
): Promise<Reached[]> {
  const direct = milesBetween(from, to);
  const needed = Math.ceil(direct / maxDailyNm) - 1;
  const candidates = findPortsOfEntryAlongLeg(from, to, ports);
  const stops: Reached[] = [];
  let last: LatLng = from;
  let lastAlongNm = 0;
  for (let slot = 1; slot <= needed; slot++) {
    const target = (direct / (needed + 1)) * slot;
    const off = ({ distFromPrev }: StopoverCandidate) => Math.abs(distFromPrev - target);
    const ahead = candidates
      .filter(({ distFromPrev }) => distFromPrev > lastAlongNm + STOPOVER_MIN_END_DISTANCE_NM)
      .sort((a, b) => off(a) - off(b) || a.distFromPrev - b.distFromPrev);
    for (const { port, distFromPrev } of ahead) {
      const nm = await milesByWater(last, port);
      const onwards = nm === null ? null : await milesByWater(port, to);
      if (nm === null || onwards === null || nm + onwards > MAX_DETOUR * milesBetween(last, to)) continue;
      stops.push({ port, nm });
      last = port;
      lastAlongNm = distFromPrev;
      break;
    }
  }
  return stops;
}

/** Suggests ports of entry on every leg that is longer than a day's run. */
export async function planStopovers(
  waypoints: readonly LatLng[],
  ports: readonly EntryPort[],
  { maxDailyNm = DEFAULT_MAX_DAILY_NM, speedKn = STOPOVER_SPEED_KN },
  milesByWater: MilesByWater,
): Promise<StopoverPlan> {
  const suggestedStops: SuggestedStop[] = [];
  let sailedNm = 0;
  let lastStopNm = 0;
  for (const [i, to] of waypoints.slice(1).entries()) {
    const from = waypoints[i] as LatLng;
    const stops =
      milesBetween(from, to) > maxDailyNm ? await stopsOnLeg(from, to, ports, maxDailyNm, milesByWater) : [];
    for (const { port, nm } of stops) {
      sailedNm += nm;
      const legDay = Math.round(sailedNm / (24 * speedKn));
      suggestedStops.push({ port, distanceFromPrev: Math.round(sailedNm - lastStopNm), legDay });
      lastStopNm = sailedNm;
    }
    sailedNm += milesBetween(stops.at(-1)?.port ?? from, to);
  }
  const totalDistance = Math.round(pathLengthNm(waypoints));
  const sum = suggestedStops.reduce((nm, stop) => nm + stop.distanceFromPrev, 0);
  const avgLegDistance = suggestedStops.length > 0 ? Math.round(sum / suggestedStops.length) : totalDistance;
  return { totalDistance, suggestedStops, avgLegDistance };
}
