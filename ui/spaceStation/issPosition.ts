import * as v from 'valibot';
import { type LatLng, unwrapPath } from '../../common/sphere';

/** Path of the request to the position service. 25544 is the station's catalogue number. */
export const ISS_PATH = '/v1/satellites/25544';

export interface IssPositionRecord extends LatLng {
  altitudeKm: number;
  speedKmh: number;
  timeMs: number;
}

/** Checks the position service's response and converts it to an `IssPositionRecord`. */
export const IssPosition = v.pipe(
  v.object({
    latitude: v.number(),
    longitude: v.number(),
    altitude: v.number(),
    velocity: v.number(),
    timestamp: v.number(),
  }),
  v.transform(
    ({ latitude, longitude, altitude, velocity, timestamp }): IssPositionRecord => ({
      lat: latitude,
      lng: longitude,
      altitudeKm: Math.round(altitude),
      speedKmh: Math.round(velocity),
      timeMs: timestamp * 1000,
    }),
  ),
);

/** Maximum age of a position that is shown. The station travels 250 miles in this time. */
const MAX_AGE_MS = 60_000;
/** Whether a position is too old to be shown. */
export const isStale = ({ timeMs }: IssPositionRecord, now: number) => Math.abs(now - timeMs) > MAX_AGE_MS;

const TRAIL_LENGTH = 30;

/**
 * Adds a position to the trail. Its longitudes continue beyond 180, so that the line doesn't jump there. After more than a minute
 * without a position the trail begins anew.
 */
export function trailWith(
  trail: readonly IssPositionRecord[],
  position: IssPositionRecord,
): readonly IssPositionRecord[] {
  const last = trail.at(-1);
  if (last?.timeMs === position.timeMs) return trail;
  const before = last && !isStale(last, position.timeMs) ? trail : [];
  return unwrapPath([position, ...before.toReversed()].slice(0, TRAIL_LENGTH)).reverse();
}
