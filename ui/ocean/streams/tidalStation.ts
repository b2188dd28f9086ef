import type { LatLng } from '../../../common/sphere';
import type { Settled } from '../../core/net/ask';

/** What a tidal stream is predicted to do at one moment. */
export interface StreamPrediction {
  /** Epoch milliseconds. */
  time: number;
  /** Knots. */
  speed: number;
  /** Degrees true that the water sets towards. */
  direction: number;
}

/** One place where the stream is known, with its predictions in the order of their times. */
export interface TidalStationSeries {
  station: LatLng & { id: string; name: string };
  predictions: readonly StreamPrediction[];
  /** The service gave no answer for this station: what the water does there isn't known. */
  hasFailed?: boolean;
}

/** How far around its station a prediction holds: beyond it a narrow channel's stream is another one. */
export const STREAM_REACH_NM = 5;

/** The prediction nearest to a moment; null when there is none within an hour of it. */
export function nearestPrediction(
  { predictions }: TidalStationSeries,
  timeMs: number,
  withinMs = 3_600_000,
): StreamPrediction | null {
  let nearest: StreamPrediction | null = null;
  let least = withinMs;
  for (const prediction of predictions) {
    const away = Math.abs(prediction.time - timeMs);
    if (away > least || (nearest && away === least)) continue;
    [nearest, least] = [prediction, away];
  }
  return nearest;
}

/** The streams of some stations, asked one after the other. One that failed stays among those that answered. */
export async function seriesOfStations<S extends TidalStationSeries['station']>(
  stations: readonly S[],
  predictionsOf: (station: S) => Promise<Settled<StreamPrediction[]>>,
): Promise<Settled<TidalStationSeries[]>> {
  const value: TidalStationSeries[] = [];
  let [fetchedAt, isOld] = [Number.POSITIVE_INFINITY, false];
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
