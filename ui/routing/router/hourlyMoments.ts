import { haversineNm, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { flowAt, type StreamTable } from '../../ocean/streams/streamField';
import type { Moment } from '../isochroneResult';
import { PIECE_HOURS, streamsWithin } from './tidalStreams';

/**
 * Yields each point of a track, and where the boat is at every full hour between them. Forecasts are hourly and a leg can take many
 * hours, so a gale could otherwise be missed between two points. Near a tidal stream, which is narrow and turns soon, it yields a
 * moment every ten minutes.
 */
export function* hourlyMoments(
  track: readonly Moment[],
  streams: StreamTable | null = null,
): Generator<Moment> {
  for (const [i, from] of track.entries()) {
    const to = track[i + 1];
    const { boatSpeed } = from;
    if (!to) {
      yield { lat: from.lat, lng: from.lng, time: from.time, boatSpeed };
      return;
    }
    const isNearStream = streamsWithin(streams, from, haversineNm(from.lat, from.lng, to.lat, to.lng));
    const stepMs = isNearStream ? PIECE_HOURS * HOUR_MS : HOUR_MS;
    for (let time = from.time; time < to.time; time = (Math.floor(time / stepMs) + 1) * stepMs)
      yield { ...placeOnLeg(from, to, (time - from.time) / (to.time - from.time)), time, boatSpeed };
  }
}

/** Names of the stations whose streams a track passes through. */
export function streamsMet(track: readonly Moment[], streams: StreamTable | null): string[] {
  if (!streams) return [];
  const names = Array.from(
    hourlyMoments(track, streams),
    ({ lat, lng, time }) => flowAt(streams, lat, lng, time)?.name,
  );
  return [...new Set(names.filter((name) => name !== undefined))];
}
