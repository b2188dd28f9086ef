/*
 * Checks that straightened simplifies the track separately on each side of a fixed point.
 */
import { expect, test } from 'vitest';
import { straightened } from './routeGeometry';

test('a fixed point does not pull the straightened track over an obstacle that the track goes round', () => {
  // The bends lie about 1.2 miles off the straight way, within the tolerance of 3.
  const positions = [[0, 0], [0.02, 0.2], [-0.02, 0.4], [0, 0.6]]; // biome-ignore format: a row
  const track = positions.map(([lat = 0, lng = 0], time) => ({ lat, lng, time }));
  const [start, bend, fixedPoint, end] = track;
  if (!fixedPoint) throw new Error('the track is too short');
  // A rock just south of the straight way, at 0.2 degrees east.
  const isBlocked = (lat1: number, lng1: number, lat2: number, lng2: number) => {
    const lat = lat1 + ((0.2 - lng1) / (lng2 - lng1)) * (lat2 - lat1);
    return lng1 < 0.2 && lng2 > 0.2 && lat < -0.005 && lat > -0.015;
  };
  expect(straightened(track, [], isBlocked)).toEqual([start, end]);
  // Straight from the start to the fixed point, the latitude at 0.2 degrees east is -0.01, inside
  // the rock.
  expect(straightened(track, [fixedPoint], isBlocked)).toEqual([start, bend, fixedPoint, end]);
});
