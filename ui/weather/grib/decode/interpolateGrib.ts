import { normalizeAngle360 } from '../../../../common/angles';
import type { GribField, GribPoint } from './gribFile';

const DIRECTIONS: ReadonlySet<keyof GribPoint> = new Set<GribField | 'windDir'>([
  'windDir',
  'waveDirection',
  'windWaveDirection',
  'swellDirection',
  'secondarySwellDirection',
  'oceanCurrentDirection',
]);

/** Interpolates between two directions along the shorter arc: 0 is halfway between 350 and 10. */
export function interpolateAngle(from: number, to: number, part: number): number {
  const turn = ((to - from + 540) % 360) - 180;
  return normalizeAngle360(from + turn * part);
}

/** Interpolates between two points. Fields that either of them lacks are left out. */
export function interpolateGribPoints(a: GribPoint, b: GribPoint, part: number): GribPoint {
  const point: GribPoint = { lat: a.lat + (b.lat - a.lat) * part, lng: a.lng + (b.lng - a.lng) * part };
  for (const field of Object.keys(a) as (keyof GribPoint)[]) {
    const [from, to] = [a[field], b[field]];
    if (field === 'lat' || field === 'lng' || from === undefined || to === undefined) continue;
    point[field] = DIRECTIONS.has(field) ? interpolateAngle(from, to, part) : from + (to - from) * part;
  }
  return point;
}
