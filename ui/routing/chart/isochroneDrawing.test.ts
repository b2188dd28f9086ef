/*
 * Checks how day labels, daily isochrones and coloured stretches are derived from a route. The
 * points are cast from partial objects that hold just the fields these functions read.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { IsochroneFront, RoutedRoute, RoutePoint } from '../isochroneResult';
import { dailyFronts, daysOnRoute, isoPointColor, stretchesOn } from './isochroneDrawing';

/**
 * Without the Z, a date with a time would be parsed in the zone of the machine.
 */
const timeOf = (text: string) => Date.parse(`${text}Z`);
const point = (lat: number, lng: number, text: string) => ({ lat, lng, time: timeOf(text) }) as RoutePoint;

test('a day label is where the boat is at 00:00 UTC, also across the date line; the ends of the route have none', () => {
  // A degree on the equator is sixty miles, which the boat sails in six hours.
  const points = [point(0, 178, '2026-03-01T00:00'), point(0, -179, '2026-03-01T18:00')];
  // Midnight at the departure doesn't count, and the arrival at 18:00 comes before the next one.
  expect(daysOnRoute(points)).toEqual([]);
  const [day, ...others] = daysOnRoute([...points, point(0, -177, '2026-03-02T06:00')]);
  // Midnight is 6 of 12 hours into the second leg, from 181 to 183 degrees once unwrapped, hence
  // 182 and not -178.
  expect(day).toMatchObject({ time: timeOf('2026-03-02T00:00'), lng: 182 });
  expect(day?.sailedNm).toBeCloseTo(240.2, 0);
  expect(others).toEqual([]);
});

test('of isochrones every seven hours, the first one after each midnight is drawn', () => {
  // From 12:00 these fall at 12:00, 19:00, 02:00, 09:00, 16:00, 23:00, 06:00 and 13:00.
  const hours = [0, 7, 14, 21, 28, 35, 42, 49];
  const fronts = hours.map(
    (hour): IsochroneFront => ({ time: timeOf('2026-03-01T12:00') + hour * HOUR_MS, nodes: [] }),
  );
  expect(dailyFronts(fronts).map(({ time }) => time)).toEqual([
    timeOf('2026-03-02T02:00'),
    timeOf('2026-03-03T06:00'),
  ]);
});

test('a gale in the middle of a long leg is drawn there in its colour', () => {
  const track = [90, 90, 10, 10, 90, 90].map(
    (comfortScore, hour) =>
      ({ lat: 0, lng: hour, time: hour * HOUR_MS, motoring: false, comfortScore }) as RoutePoint,
  );
  // The course has one leg only; the four track points between its ends supply the changes of
  // colour.
  const route = { points: [track[0], track[5]], track } as RoutedRoute;
  // A score holds from its point to the next, and neighbouring stretches share a point, so the
  // line has no gaps.
  expect(
    stretchesOn(route).map(({ line, color }) => [color, line.map(({ lng }) => Math.round(lng))]),
  ).toEqual([
    [isoPointColor(false, 90), [0, 1, 2]],
    [isoPointColor(false, 10), [2, 3, 4]],
    [isoPointColor(false, 90), [4, 5]],
  ]);
});
