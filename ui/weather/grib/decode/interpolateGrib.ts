/*
 * Blends two grid points into one: a single pass mixes the fields that both have, linearly or as
 * angles, then a second step replaces the current's speed and direction with a vector result.
 */
import { interpolateAngle, interpolateVector } from '../../../../common/angles';
import type { GribField, GribPoint } from './gribFile';

const DIRECTIONS: ReadonlySet<keyof GribPoint> = new Set<GribField | 'windDir'>([
  'windDir',
  'waveDirection',
  'windWaveDirection',
  'swellDirection',
  'secondarySwellDirection',
]);

/** Interpolates between two points, currents as vectors. Fields that either of them lacks are left out. */
export function interpolateGribPoints(a: GribPoint, b: GribPoint, fraction: number): GribPoint {
  const point: GribPoint = {
    lat: a.lat + (b.lat - a.lat) * fraction,
    lng: a.lng + (b.lng - a.lng) * fraction,
  };
  // The keys of `a` suffice, since a field found only in `b` would be dropped anyway.
  for (const field of Object.keys(a) as (keyof GribPoint)[]) {
    const from = a[field];
    const to = b[field];
    if (field === 'lat' || field === 'lng' || from === undefined || to === undefined) continue;
    point[field] = DIRECTIONS.has(field)
      ? interpolateAngle(from, to, fraction)
      : from + (to - from) * fraction;
  }
  // Must follow the loop, which has mixed current directions as plain numbers: 350 and 10 give 180
  // halfway.
  const [fromCurrent, toCurrent] = [currentOf(a), currentOf(b)];
  if (fromCurrent && toCurrent)
    [point.oceanCurrentVelocity, point.oceanCurrentDirection] = interpolateVector(
      fromCurrent,
      toCurrent,
      fraction,
    );
  return point;
}

/**
 * Compares with undefined because 0 is a valid speed and direction.
 */
const currentOf = ({ oceanCurrentVelocity: velocity, oceanCurrentDirection: direction }: GribPoint) =>
  velocity === undefined || direction === undefined ? null : ([velocity, direction] as const);
