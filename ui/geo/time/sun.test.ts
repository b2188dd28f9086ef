import { expect, test } from 'vitest';
import { computeSunTimes, equationOfTimeMinutes, formatMinutesOfDay, isSunUp, julianDay } from './sun';

test.each([
  {
    place: 'the equator at the equinox',
    at: [0, 0],
    day: '2025-03-20',
    offset: 0,
    times: ['06:04', '18:11', 12.1],
  },
  {
    place: 'Brest at midsummer',
    at: [48.39, -4.49],
    day: '2025-06-21',
    offset: 2,
    times: ['06:17', '22:23', 16.1],
  },
  {
    place: 'Spitsbergen in summer',
    at: [80, 15],
    day: '2025-06-21',
    offset: 2,
    times: ['00:00', '23:59', 24],
  },
  {
    place: 'Spitsbergen in winter',
    at: [80, 15],
    day: '2025-12-21',
    offset: 1,
    times: ['--:--', '--:--', 0],
  },
  {
    place: 'Auckland, where the next day has begun',
    at: [-36.85, 174.77],
    day: '2025-12-20',
    offset: 13,
    times: ['05:58', '20:40', 14.7],
  },
  {
    place: 'Tromsø a week before the polar day',
    at: [69.65, 18.96],
    day: '2026-05-10',
    offset: 2,
    times: ['02:25', '23:02', 20.6],
  },
  {
    place: 'Tromsø three days before the polar night',
    at: [69.65, 18.96],
    day: '2026-11-24',
    offset: 1,
    times: ['10:32', '12:28', 1.9],
  },
])('sunrise, sunset and day length at $place', ({ at: [lat = 0, lng = 0], day, offset, times }) => {
  const sun = computeSunTimes(lat, lng, new Date(`${day}T12:00Z`), offset);
  expect([sun.sunrise, sun.sunset, sun.dayLengthHours]).toEqual(times);
});

test('at the spring equinox the equation of time is -7.5 minutes', () => {
  expect(julianDay(2025, 3, 20)).toBe(2460754.5);
  expect(equationOfTimeMinutes(2460754.5)).toBeCloseTo(-7.51, 2);
});

test.each([
  [1439.7, '00:00'],
  [-30, '23:30'],
  [719.6, '12:00'],
])('minute %d of the day is %s', (minutes, text) => expect(formatMinutesOfDay(minutes)).toBe(text));

test.each([
  { place: 'Auckland', at: [-36.85, 174.77], time: '2025-12-19T17:00Z', isUp: true }, // sunrise 16:58
  { place: 'Auckland', at: [-36.85, 174.77], time: '2025-12-19T16:50Z', isUp: false },
  { place: 'Brest', at: [48.39, -4.49], time: '2025-06-21T20:20Z', isUp: true }, // sunset 20:23
  { place: 'Brest', at: [48.39, -4.49], time: '2025-06-21T20:27Z', isUp: false },
])('the sun is up at $place at $time: $isUp', ({ at: [lat = 0, lng = 0], time, isUp }) => {
  expect(isSunUp(lat, lng, Date.parse(time))).toBe(isUp);
});
