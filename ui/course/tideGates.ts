import { angleBetween } from '../../common/angles';
import { haversineNm, initialBearingDeg, type LatLng } from '../../common/sphere';
import { DAY_MS } from '../../common/utcTime';
import type { Text } from '../core/i18n/texts';
import type { Settled } from '../core/net/ask';
import { fetchTidalCurrents } from '../ocean/streams/tidalCurrents';
import type { StreamPrediction, TidalStationSeries } from '../ocean/streams/tidalStation';
import { tideGate } from './courseTexts';

/** A waypoint of the route, with the predicted stream at the nearest station. */
export interface TideGateEntry extends TidalStationSeries {
  waypoint: LatLng;
  /** Course of the leg that begins at the waypoint; at the last waypoint, of the leg that ends there. */
  routeBearing: number;
  /** Distance from the waypoint to the station. */
  awayNm: number;
}

const TIDE_GATE_STATION_RADIUS_NM = 30;
const TIDE_GATE_ALIGN_DEG = 30;
const SLACK_KN = 0.1;

interface GateClass {
  label: Text;
  colour: string;
}

/** Classifies a stream for a boat on this course: favourable, adverse, across the course, or slack water. */
export function gateClass({ speed, direction }: StreamPrediction, routeBearing: number): GateClass {
  if (speed < SLACK_KN) return { label: tideGate.slack, colour: '#94a3b8' };
  const angle = angleBetween(direction, routeBearing);
  if (angle < TIDE_GATE_ALIGN_DEG) return { label: tideGate.favorable, colour: '#22c55e' };
  if (angle > 180 - TIDE_GATE_ALIGN_DEG) return { label: tideGate.adverse, colour: '#ef4444' };
  return { label: tideGate.cross, colour: '#f59e0b' };
}

/**
 * Fetches the predicted streams at the waypoints of a route, for a UTC day and the next. Waypoints without a station nearby are
 * left out.
 */
export async function fetchTideGates(
  waypoints: readonly LatLng[],
  dayMs: number,
  signal: AbortSignal,
): Promise<Settled<TideGateEntry[]>> {
  const gates: TideGateEntry[] = [];
  let withoutGates: Settled<never> = { phase: 'nothing' };
  let fetchedAt = Number.POSITIVE_INFINITY;
  let isOld = false;
  for (const [i, waypoint] of waypoints.entries()) {
    const answer = await fetchTidalCurrents(waypoint, dayMs, { signal, stations: 1, days: 2 });
    if (answer.phase === 'failed') withoutGates = answer;
    if (answer.phase !== 'ready') continue;
    const awayNm = ({ station }: TidalStationSeries) =>
      haversineNm(waypoint.lat, waypoint.lng, station.lat, station.lng);
    const [nearest] = answer.value.toSorted((a, b) => awayNm(a) - awayNm(b));
    const isLast = i === waypoints.length - 1;
    const from = isLast ? waypoints[i - 1] : waypoint;
    const to = isLast ? waypoint : waypoints[i + 1];
    if (!nearest || !from || !to || awayNm(nearest) > TIDE_GATE_STATION_RADIUS_NM) continue;
    const routeBearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    gates.push({ ...nearest, waypoint, routeBearing, awayNm: awayNm(nearest) });
    fetchedAt = Math.min(fetchedAt, answer.fetchedAt);
    isOld ||= answer.isOld;
  }
  return gates.length > 0 ? { phase: 'ready', value: gates, fetchedAt, isOld } : withoutGates;
}

/** Start of the UTC day. */
export const dayOf = (timeMs: number) => Math.floor(timeMs / DAY_MS) * DAY_MS;
