import { expect, test } from 'vitest';
import { straightened } from './routeGeometry';

test('a place that stays in a straightened track does not lead it over what it goes round', () => {
  const positions = [[0, 0], [0.02, 0.2], [-0.02, 0.4], [0, 0.6]]; // biome-ignore format: a row
  const track = positions.map(([lat = 0, lng = 0], time) => ({ lat, lng, time }));
  const [start, bend, stays, end] = track;
  if (!stays) throw new Error('no such place');
  // A rock just south of the straight way, at 0.2 degrees east.
  const isBlocked = (lat1: number, lng1: number, lat2: number, lng2: number) => {
    const lat = lat1 + ((0.2 - lng1) / (lng2 - lng1)) * (lat2 - lat1);
    return lng1 < 0.2 && lng2 > 0.2 && lat < -0.005 && lat > -0.015;
  };
  expect(straightened(track, [], isBlocked)).toEqual([start, end]);
  expect(straightened(track, [stays], isBlocked)).toEqual([start, bend, stays, end]);
});
