import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { IsochroneFront, RoutePoint } from '../isochroneResult';
import { dailyFronts, daysOnRoute } from './isochroneDrawing';

const timeOf = (text: string) => Date.parse(`${text}Z`);
const point = (lat: number, lng: number, text: string) => ({ lat, lng, time: timeOf(text) }) as RoutePoint;

test('a day label is where the boat is at 00:00 UTC, also across the date line; the ends of the route have none', () => {
  // A degree on the equator is sixty miles, which the boat sails in six hours.
  const points = [point(0, 178, '2026-03-01T00:00'), point(0, -179, '2026-03-01T18:00')];
  expect(daysOnRoute(points)).toEqual([]);
  const [day, ...others] = daysOnRoute([...points, point(0, -177, '2026-03-02T06:00')]);
  expect(day).toMatchObject({ time: timeOf('2026-03-02T00:00'), lng: 182 });
  expect(day?.sailedNm).toBeCloseTo(240.2, 0);
  expect(others).toEqual([]);
});

test('of isochrones every seven hours, the first one after each midnight is drawn', () => {
  const hours = [0, 7, 14, 21, 28, 35, 42, 49];
  const fronts = hours.map(
    (hour): IsochroneFront => ({ time: timeOf('2026-03-01T12:00') + hour * HOUR_MS, nodes: [] }),
  );
  expect(dailyFronts(fronts).map(({ time }) => time)).toEqual([
    timeOf('2026-03-02T02:00'),
    timeOf('2026-03-03T06:00'),
  ]);
});
