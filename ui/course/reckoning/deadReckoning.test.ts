import { expect, test } from 'vitest';
import { courseMadeGood, projectDrPosition, reckonOn, uncertaintyNm } from './deadReckoning';

const steered = (heading: number, speedKn: number, wind: [number, number] | null = null) => ({
  heading,
  speedKn,
  wind: wind && { speedKn: wind[0], fromDeg: wind[1] },
});

test.each([
  { why: 'wind from starboard', boat: steered(10, 6, [20, 90]), course: 9.2, leeway: 0.8 },
  { why: 'wind from port', boat: steered(10, 6, [20, 270]), course: 10.8, leeway: 0.8 },
  { why: 'a gale at no speed', boat: steered(10, 1, [50, 90]), course: 350, leeway: 20 },
  { why: 'no known wind', boat: steered(10, 6), course: 10, leeway: 0 },
])('leeway with $why', ({ boat, course, leeway }) => {
  expect(courseMadeGood(boat).course).toBeCloseTo(course, 5);
  expect(courseMadeGood(boat).leeway).toBeCloseTo(leeway, 5);
});

test('six knots are six miles in an hour, also across 180°', () => {
  expect(projectDrPosition({ lat: 0, lng: 179.95 }, 90, 6, 60)).toEqual({
    lat: expect.closeTo(0, 5),
    lng: expect.closeTo(-179.95, 5),
  });
  expect(uncertaintyNm(60)).toBeCloseTo(0.65, 5);
});

test('without a fix the boat goes on as it is steered, and a gap in that is made up for', () => {
  const minutes = (count: number) => 60_000 * count;
  const fix = { lat: 0, lng: 0, at: 0 };
  let boat = reckonOn(null, fix, steered(0, 6), 0);
  boat = reckonOn(boat, null, steered(0, 6), minutes(30)); // 3 NM north
  boat = reckonOn(boat, null, null, minutes(40));
  boat = reckonOn(boat, null, steered(90, 6), minutes(60)); // 3 NM east
  expect(boat).toMatchObject({ lat: expect.closeTo(0.05, 5), lng: expect.closeTo(0.05, 4), fix });
  const later = { lat: 1, lng: 1, at: minutes(61) };
  expect(reckonOn(boat, later, steered(90, 6), minutes(61))).toMatchObject({ lat: 1, lng: 1, fix: later });
  expect(reckonOn(null, null, steered(0, 6), 0)).toBeNull();
});
