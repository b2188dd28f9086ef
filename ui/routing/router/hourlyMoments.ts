import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

/** A place and time on a track. */
export interface Moment extends LatLng {
  time: number;
}

/**
 * Yields each point of a track, and where the boat is at every full hour between them. Forecasts are hourly and a leg
 * can take many hours, so a gale could otherwise be missed between two points.
 */
export function* hourlyMoments(track: readonly (LatLng & { time: number })[]): Generator<Moment> {
  for (const [i, from] of track.entries()) {
    const to = track[i + 1];
    if (!to) {
      yield { lat: from.lat, lng: from.lng, time: from.time };
      return;
    }
    for (let time = from.time; time < to.time; time = (Math.floor(time / HOUR_MS) + 1) * HOUR_MS)
      yield { ...placeOnLeg(from, to, (time - from.time) / (to.time - from.time)), time };
  }
}
