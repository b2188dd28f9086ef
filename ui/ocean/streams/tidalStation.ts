import type { LatLng } from '../../../common/sphere';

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
