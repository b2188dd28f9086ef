import { expect, test } from 'vitest';
import { haversineNm } from '../../../common/sphere';
import {
  courseThroughWater,
  driftBy,
  positionUncertaintyNm,
  projectDrPosition,
  uncertaintyNm,
  updateReckoning,
} from './deadReckoning';

const steered = (heading: number, speedKn: number, wind: [number, number] | null = null) => ({
  heading,
  speedKn,
  wind: wind && { speedKn: wind[0], fromDeg: wind[1] },
  current: null,
});

test.each([
  { situation: 'wind from starboard', boat: steered(10, 6, [20, 90]), course: 9.2, leeway: 0.8 },
  { situation: 'wind from port', boat: steered(10, 6, [20, 270]), course: 10.8, leeway: 0.8 },
  {
    situation: 'a gale and a boat speed of one knot',
    boat: steered(10, 1, [50, 90]),
    course: 350,
    leeway: 20, // the maximum: by the formula it would be 30
  },
  { situation: 'no known wind', boat: steered(10, 6), course: 10, leeway: 0 },
])('with $situation the leeway is $leeway° and the course $course°', ({ boat, course, leeway }) => {
  expect(courseThroughWater(boat).course).toBeCloseTo(course, 5);
  expect(courseThroughWater(boat).leeway).toBeCloseTo(leeway, 5);
});

test('a position is projected by course and speed, also across 180°', () => {
  expect(projectDrPosition({ lat: 0, lng: 179.95 }, 90, 6, 60)).toEqual({
    lat: expect.closeTo(0, 5),
    lng: expect.closeTo(-179.95, 5),
  });
  expect(uncertaintyNm(60)).toBeCloseTo(0.65, 5); // 0.05 at the fix, and 0.01 for each minute since
});

test('without a fix the position follows compass and log; while they are silent, only the uncertainty grows', () => {
  const minute = 60_000;
  const fix = { lat: 0, lng: 0, at: 0 };
  let boat = updateReckoning(null, fix, steered(0, 6), 0);
  for (let i = 1; i <= 30; i++) boat = updateReckoning(boat, null, steered(0, 6), i * minute); // 3 NM north
  for (let i = 31; i <= 42; i++) boat = updateReckoning(boat, null, null, i * minute); // up to 2 NM at 10 kn
  expect(boat).toMatchObject({
    lat: expect.closeTo(0.05, 5),
    lng: 0,
    steeredAt: 29.5 * minute, // half a minute before 30 min: a reading that counts as current can be that old
    at: 42 * minute,
  });
  for (let i = 43; i <= 72; i++) boat = updateReckoning(boat, null, steered(90, 6), i * minute); // 3 NM east
  boat = updateReckoning(boat, null, steered(90, 20), 75 * minute); // computer asleep for 3 minutes: up to 1 NM at 20 kn
  expect(boat).toMatchObject({ lat: expect.closeTo(0.05, 5), lng: expect.closeTo(0.05, 4), fix });
  expect(boat?.blindNm).toBeCloseTo(3, 5);
  const later = { lat: 1, lng: 1, at: 76 * minute };
  expect(updateReckoning(boat, later, null, 76 * minute)).toMatchObject({
    lat: 1,
    lng: 1,
    fix: later,
    blindNm: 0,
  });
  expect(updateReckoning(null, null, steered(0, 6), 0)).toBeNull();
});

// 6 kts north by the log for half an hour. In knots: the stream as it runs, to the east, and as the program knows it.
test.each([
  { stream: 'a known stream', runs: 2, known: 2, isInshore: true, withinNm: 0.65 },
  { stream: 'a stream that runs harder than known', runs: 2.6, known: 2, isInshore: true, withinNm: 0.65 },
  { stream: 'an unknown stream offshore', runs: 1, known: null, isInshore: false, withinNm: 0.85 },
  { stream: 'an unknown stream near land', runs: 3, known: null, isInshore: true, withinNm: 1.85 },
])('without a fix in $stream, the boat is within the circle', ({ runs, known, isInshore, withinNm }) => {
  const minute = 60_000;
  const current = driftBy(known === null ? null : { velocity: known, direction: 90 }, isInshore);
  let boat = updateReckoning(null, { lat: 50, lng: 0, at: 0 }, null, 0);
  for (let i = 1; i <= 30; i++) boat = updateReckoning(boat, null, { ...steered(0, 6), current }, i * minute);
  if (!boat) throw new Error('no position');
  const truth = projectDrPosition(projectDrPosition({ lat: 50, lng: 0 }, 0, 6, 30), 90, runs, 30);
  expect(positionUncertaintyNm(boat, 30 * minute)).toBeCloseTo(withinNm, 5);
  expect(haversineNm(boat.lat, boat.lng, truth.lat, truth.lng)).toBeLessThanOrEqual(withinNm);
});
