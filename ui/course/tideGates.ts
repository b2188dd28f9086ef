import { angleBetween } from '../../common/angles';
import { haversineNm, initialBearingDeg, type LatLng } from '../../common/sphere';
import { DAY_MS } from '../../common/utcTime';
import type { Text } from '../core/i18n/texts';
import type { Settled } from '../core/net/ask';
import { fetchTidalCurrents } from '../ocean/streams/tidalCurrents';
import type { StreamPrediction, TidalStationSeries } from '../ocean/streams/tidalStation';
import { tideGate } from './courseTexts';

export interface TideGateEntry extends TidalStationSeries {
  waypoint: LatLng;
  /** Degrees, of the leg onward; of the leg arriving there for the last one. */
  routeBearing: number;
  /** From the mark to the station. */
  awayNm: number;
}

const TIDE_GATE_STATION_RADIUS_NM = 30;
const TIDE_GATE_ALIGN_DEG = 30;
const SLACK_KN = 0.1;

interface GateClass {
  label: Text;
  colour: string;
}

/** What a stream does to a boat on that course. */
export function gateClass({ speed, direction }: StreamPrediction, routeBearing: number): GateClass {
  if (speed < SLACK_KN) return { label: tideGate.slack, colour: '#94a3b8' };
  const angle = angleBetween(direction, routeBearing);
  if (angle < TIDE_GATE_ALIGN_DEG) return { label: tideGate.favorable, colour: '#22c55e' };
  if (angle > 180 - TIDE_GATE_ALIGN_DEG) return { label: tideGate.adverse, colour: '#ef4444' };
  return { label: tideGate.cross, colour: '#f59e0b' };
}

/** The predicted streams of a UTC day at the marks of a route, each from the station nearest to it. */
export async function fetchTideGates(
  waypoints: readonly LatLng[],
  dayMs: number,
  signal: AbortSignal,
): Promise<Settled<TideGateEntry[]>> {
  const value: TideGateEntry[] = [];
  let failure: Settled<never> = { phase: 'nothing' };
  let [fetchedAt, isOld] = [Number.POSITIVE_INFINITY, false];
  for (const [i, waypoint] of waypoints.entries()) {
    const answer = await fetchTidalCurrents(waypoint, dayMs, { signal, stations: 1, days: 2 });
    if (answer.phase === 'failed') failure = answer;
    if (answer.phase !== 'ready') continue;
    const away = ({ station }: TidalStationSeries) =>
      haversineNm(waypoint.lat, waypoint.lng, station.lat, station.lng);
    const [nearest] = answer.value.toSorted((a, b) => away(a) - away(b));
    const [from, to] = i + 1 < waypoints.length ? [waypoint, waypoints[i + 1]] : [waypoints[i - 1], waypoint];
    if (!nearest || !from || !to || away(nearest) > TIDE_GATE_STATION_RADIUS_NM) continue;
    const routeBearing = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    value.push({ ...nearest, waypoint, routeBearing, awayNm: away(nearest) });
    fetchedAt = Math.min(fetchedAt, answer.fetchedAt);
    isOld ||= answer.isOld;
  }
  return value.length > 0 ? { phase: 'ready', value, fetchedAt, isOld } : failure;
}

export const dayOf = (timeMs: number) => Math.floor(timeMs / DAY_MS) * DAY_MS;
