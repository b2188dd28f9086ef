import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

export interface Moment extends LatLng {
  time: number;
  /** The place on the track that it follows. */
  after: number;
}

/**
 * Where a boat is as each step of its track begins, at every full hour between, for which forecasts are made, and at the
 * end. A step can be hours long: looked at like this, no gale falls between two steps.
 */
export function* momentsOn(track: readonly (LatLng & { time: number })[]): Generator<Moment> {
  for (const [after, from] of track.entries()) {
    const to = track[after + 1];
    if (!to) {
      yield { lat: from.lat, lng: from.lng, time: from.time, after };
      return;
    }
    for (let time = from.time; time < to.time; time = (Math.floor(time / HOUR_MS) + 1) * HOUR_MS)
      yield { ...placeOnLeg(from, to, (time - from.time) / (to.time - from.time)), time, after };
  }
}
