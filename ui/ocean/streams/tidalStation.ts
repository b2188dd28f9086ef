import { haversineNm, type LatLng } from '../../../common/sphere';
import type { Settled } from '../../core/net/ask';

/** A tidal stream as predicted for one time. */
export interface StreamPrediction {
  /** Epoch milliseconds. */
  time: number;
  /** Knots. */
  speed: number;
  /** Set, in degrees true. */
  direction: number;
}

/** A station with its predictions, sorted by time. */
export interface TidalStationSeries {
  station: LatLng & { id: string; name: string };
  predictions: readonly StreamPrediction[];
  /** The request for this station failed: its stream is unknown, not zero. */
  hasFailed?: boolean;
}

/** Radius around a station in which its prediction holds: the stream of a narrow channel is a local one. */
export const STREAM_REACH_NM = 5;

/** The stations within a radius of a place, nearest first. */
export const stationsWithin = <S extends LatLng>(
  stations: readonly S[],
  { lat, lng }: LatLng,
  radiusNm: number,
): S[] =>
  stations
    .map((station) => ({ station, nm: haversineNm(lat, lng, station.lat, station.lng) }))
    .filter(({ nm }) => nm <= radiusNm)
    .sort((a, b) => a.nm - b.nm)
    .map(({ station }) => station);

/** The prediction nearest to a time; null when there is none within `withinMs`, by default an hour. */
export function nearestPrediction(
  { predictions }: TidalStationSeries,
  timeMs: number,
  withinMs = 3_600_000,
): StreamPrediction | null {
  let nearest: StreamPrediction | null = null;
  let leastMs = withinMs;
  for (const prediction of predictions) {
    const distanceMs = Math.abs(prediction.time - timeMs);
    if (distanceMs > leastMs || (nearest && distanceMs === leastMs)) continue;
    nearest = prediction;
    leastMs = distanceMs;
  }
  return nearest;
}

/**
 * Requests the predictions of some stations, one after the other. Failed stations are part of the result, with
 * `hasFailed`. If none has predictions, the result is the failure or "nothing".
 */
export async function seriesOfStations<S extends TidalStationSeries['station']>(
  stations: readonly S[],
  predictionsOf: (station: S) => Promise<Settled<StreamPrediction[]>>,
): Promise<Settled<TidalStationSeries[]>> {
  const value: TidalStationSeries[] = [];
  let fetchedAt = Number.POSITIVE_INFINITY;
  let isOld = false;
  let failure: Settled<never> = { phase: 'nothing' };
  for (const station of stations) {
    const answer = await predictionsOf(station);
    const { id, name, lat, lng } = station;
    if (answer.phase === 'failed') {
      failure = answer;
      value.push({ station: { id, name, lat, lng }, predictions: [], hasFailed: true });
    }
    if (answer.phase !== 'ready' || answer.value.length === 0) continue;
    value.push({ station: { id, name, lat, lng }, predictions: answer.value });
    fetchedAt = Math.min(fetchedAt, answer.fetchedAt);
    isOld ||= answer.isOld;
  }
  return value.some(({ hasFailed }) => !hasFailed) ? { phase: 'ready', value, fetchedAt, isOld } : failure;
}
