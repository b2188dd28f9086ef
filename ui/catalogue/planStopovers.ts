import { haversineNm, type LatLng, pathLengthNm } from '../../common/sphere';
import type { CountryGuide, PortOfEntry } from '../countries/destinations';
import { resampleRouteEveryNm } from '../planning/routes/alongRoute';

/** Maximum day's run between two stops, until the sailor sets another. */
export const DEFAULT_MAX_DAILY_NM = 120;
const STOPOVER_SPEED_KN = 6;

/** Minimum distance of a stop from the passage's ends and from the previous stop. */
const STOPOVER_MIN_END_DISTANCE_NM = 30;
const MAX_ENTRY_PORT_OFF_NM = 60;
/** Maximum factor by which a call at a port may lengthen the passage. */
const MAX_DETOUR = 1.4;
/** Spacing of the places on the passage at which the boat can turn off for a port. */
const STEP_NM = 5;

export interface EntryPort extends PortOfEntry {
  country: CountryGuide;
}

/** A port of entry near a passage, by straight distance. */
export interface StopoverCandidate {
  port: EntryPort;
  /** The place on the passage that is nearest to the port. */
  from: LatLng;
  /** Distance from the departure to that place, along the passage. */
  alongNm: number;
}

export interface SuggestedStop {
  port: EntryPort;
  /** Distance by water from the departure or the previous stop, in whole miles. */
  distanceFromPrev: number;
  /** Days at sea since the departure, without those in port. */
  legDay: number;
}

export interface StopoverPlan {
  totalDistance: number;
  suggestedStops: readonly SuggestedStop[];
  /** Longest stretch without a stop, in whole miles. */
  longestLegNm: number;
}

/** Returns the distance by water; null if there is no way. */
type MilesByWater = (from: LatLng, to: LatLng) => Promise<number | null>;

/** Returns the ports near a passage, in the order along it. Ignores those near its ends, where no stop is needed. */
export function findPortsOfEntryAlong(
  waypoints: readonly LatLng[],
  ports: readonly EntryPort[],
): StopoverCandidate[] {
  const totalNm = pathLengthNm(waypoints);
  const places = resampleRouteEveryNm(waypoints, STEP_NM);
  const maxOffNm = Math.min(MAX_ENTRY_PORT_OFF_NM, ((MAX_DETOUR - 1) * totalNm) / 2);
  return ports
    .flatMap((port) => {
      let nearest: StopoverCandidate | null = null;
      let nearestNm = maxOffNm;
      for (const [i, from] of places.entries()) {
        if (Math.abs(from.lat - port.lat) * 60 > nearestNm) continue;
        const nm = haversineNm(from.lat, from.lng, port.lat, port.lng);
        if (nm > nearestNm) continue;
        nearest = { port, from, alongNm: Math.min(totalNm, i * STEP_NM) };
        nearestNm = nm;
      }
      return nearest ?? [];
    })
    .filter(({ alongNm }) => Math.min(alongNm, totalNm - alongNm) >= STOPOVER_MIN_END_DISTANCE_NM)
    .sort((a, b) => a.alongNm - b.alongNm);
}

/**
 * Suggests ports of entry as stops: as many as the maximum day's run requires, if there are enough ports. Each is the port
 * nearest to where an evenly spaced stop would be. Checks the distance by water: a port can lie near the passage but on
 * the other side of land.
 */
export async function planStopovers(
  waypoints: readonly LatLng[],
  ports: readonly EntryPort[],
  { maxDailyNm = DEFAULT_MAX_DAILY_NM, speedKn = STOPOVER_SPEED_KN },
  milesByWater: MilesByWater,
): Promise<StopoverPlan> {
  const totalNm = pathLengthNm(waypoints);
  const candidates = findPortsOfEntryAlong(waypoints, ports);
  const stopCount = Math.ceil(totalNm / maxDailyNm) - 1;
  const suggestedStops: SuggestedStop[] = [];
  let previous = { alongNm: 0, offNm: 0 };
  let sailedNm = 0;
  for (let slot = 1; slot <= stopCount; slot++) {
    const targetNm = (totalNm / (stopCount + 1)) * slot;
    const offTargetNm = ({ alongNm }: StopoverCandidate) => Math.abs(alongNm - targetNm);
    const portsAhead = candidates
      .filter(({ alongNm }) => alongNm > previous.alongNm + STOPOVER_MIN_END_DISTANCE_NM)
      .sort((a, b) => offTargetNm(a) - offTargetNm(b));
    for (const { port, from, alongNm } of portsAhead) {
      const offNm = await milesByWater(from, port);
      if (offNm === null || offNm > MAX_ENTRY_PORT_OFF_NM) continue;
      // From the previous port back to the passage, along it, and in to this port.
      const legNm = previous.offNm + alongNm - previous.alongNm + offNm;
      sailedNm += legNm;
      const legDay = Math.round(sailedNm / (24 * speedKn));
      suggestedStops.push({ port, distanceFromPrev: Math.round(legNm), legDay });
      previous = { alongNm, offNm };
      break;
    }
  }
  const lastLegNm = previous.offNm + totalNm - previous.alongNm;
  return {
    totalDistance: Math.round(totalNm),
    suggestedStops,
    longestLegNm: Math.round(
      Math.max(lastLegNm, ...suggestedStops.map(({ distanceFromPrev }) => distanceFromPrev)),
    ),
  };
}
