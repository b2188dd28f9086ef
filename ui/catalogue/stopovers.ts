import { haversineNm, type LatLng, pathLengthNm } from '../../common/sphere';
import type { CountryGuide, PortOfEntry } from '../countries/destinations';
import { resampleRouteEveryNm } from '../planning/routes/alongRoute';

export const DEFAULT_MAX_DAILY_NM = 120;
const STOPOVER_SPEED_KN = 6;

/** From the passage's ends, and from the stop before. */
const STOPOVER_MIN_END_DISTANCE_NM = 30;
const MAX_ENTRY_PORT_OFF_NM = 60;
/** By a port the passage may be so many times as long. */
const MAX_DETOUR = 1.4;
/** The way is left for a port at one of the places that lie so far apart on it. */
const STEP_NM = 5;

export interface EntryPort extends PortOfEntry {
  country: CountryGuide;
}

/** A port of entry near a passage, as the crow flies. */
export interface StopoverCandidate {
  port: EntryPort;
  /** Where the way is nearest to it, and how far along that is. */
  from: LatLng;
  alongNm: number;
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
type MilesByWater = (from: LatLng, to: LatLng) => Promise<number | null>;

/** The ports near a way, in its order. Those near its ends break nothing. */
export function findPortsOfEntryAlong(
  waypoints: readonly LatLng[],
  ports: readonly EntryPort[],
): StopoverCandidate[] {
  const totalNm = pathLengthNm(waypoints);
  const places = resampleRouteEveryNm(waypoints, STEP_NM);
  const mostOffNm = Math.min(MAX_ENTRY_PORT_OFF_NM, ((MAX_DETOUR - 1) * totalNm) / 2);
  return ports
    .flatMap((port) => {
      let nearest: StopoverCandidate | null = null;
      let nearestNm = mostOffNm;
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
 * Suggests ports of entry so that no stretch is longer than a day's run, spaced as evenly as the ports allow. One counts only
 * by its way over water.
 */
export async function planStopovers(
  waypoints: readonly LatLng[],
  ports: readonly EntryPort[],
  { maxDailyNm = DEFAULT_MAX_DAILY_NM, speedKn = STOPOVER_SPEED_KN },
  milesByWater: MilesByWater,
): Promise<StopoverPlan> {
  const totalNm = pathLengthNm(waypoints);
  const candidates = findPortsOfEntryAlong(waypoints, ports);
  const needed = Math.ceil(totalNm / maxDailyNm) - 1;
  const suggestedStops: SuggestedStop[] = [];
  let last = { alongNm: 0, offNm: 0 };
  let sailedNm = 0;
  for (let slot = 1; slot <= needed; slot++) {
    const target = (totalNm / (needed + 1)) * slot;
    const off = ({ alongNm }: StopoverCandidate) => Math.abs(alongNm - target);
    const ahead = candidates
      .filter(({ alongNm }) => alongNm > last.alongNm + STOPOVER_MIN_END_DISTANCE_NM)
      .sort((a, b) => off(a) - off(b));
    for (const { port, from, alongNm } of ahead) {
      const offNm = await milesByWater(from, port);
      if (offNm === null || offNm > MAX_ENTRY_PORT_OFF_NM) continue;
      const nm = last.offNm + alongNm - last.alongNm + offNm;
      sailedNm += nm;
      const legDay = Math.round(sailedNm / (24 * speedKn));
      suggestedStops.push({ port, distanceFromPrev: Math.round(nm), legDay });
      last = { alongNm, offNm };
      break;
    }
  }
  const sum = suggestedStops.reduce((nm, stop) => nm + stop.distanceFromPrev, 0);
  return {
    totalDistance: Math.round(totalNm),
    suggestedStops,
    avgLegDistance: Math.round(suggestedStops.length > 0 ? sum / suggestedStops.length : totalNm),
  };
}
