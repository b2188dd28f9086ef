import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { projectDeadReckoning } from './projectDeadReckoning';

/** The boat makes half the wind's speed on every course. */
const polar = { name: '', twa: [0, 180], tws: [0, 20], speeds: [[0, 10], [0, 10]] }; // biome-ignore format: a table
const wind = (speed: number) =>
  ({ value: { speed, direction: 0, gust: null }, source: 'file', fetchedAt: 0 }) as const;
const voyage = { start: { lat: 0, lng: 0 }, startMs: 0, hours: 10, polar, towards: 90 };

test('the boat sails as the polar says, and drifts with the current', () => {
  const current = { value: { velocity: 1, direction: 0 }, source: 'file', fetchedAt: 0 } as const;
  const { points } = projectDeadReckoning({ ...voyage, weatherAt: () => ({ wind: wind(12), current }) });
  expect(points).toHaveLength(21); // one every half hour
  expect(points.at(-1)).toMatchObject({
    lng: expect.closeTo(1, 2), // 60 miles: ten hours at half the wind's 12 kn
    lat: expect.closeTo(10 / 60, 3), // ten hours in a current of 1 kn
    motoring: false,
  });
});

test('the boat motors through a calm, and the track ends where the wind is unknown', () => {
  const weatherAt = (_: object, timeMs: number) => ({
    wind: timeMs <= 2 * HOUR_MS ? wind(0) : null,
    current: null,
  });
  const { points, endsWithoutWind } = projectDeadReckoning({ ...voyage, weatherAt });
  expect(endsWithoutWind).toBe(true);
  // Two hours under engine at 4.5 kn.
  expect(points.at(-1)).toMatchObject({ hoursFromStart: 2, motoring: true, cumDistNm: expect.closeTo(9, 2) });
});

test.each([
  { lng: 1.5 / 60, hours: 10, arrived: true, points: 1 }, // within 2 NM from the start on, which counts as arrived
  { lng: 0.5, hours: 10, arrived: true, points: 11 }, // a point every half hour, at 6 kn, until 2 NM before the destination
  { lng: 2, hours: 10, arrived: false, points: 21 },
])('a destination $lng° away is reached within $hours h: $arrived', ({ lng, hours, arrived, points }) => {
  const towards = { lat: 0, lng };
  const result = projectDeadReckoning({
    ...voyage,
    hours,
    towards,
    weatherAt: () => ({ wind: wind(12), current: null }),
  });
  expect(result.arrived).toBe(arrived);
  expect(result.points).toHaveLength(points);
  if (!arrived) expect(result.remainingNm).toBeCloseTo(60, 0);
});
