import { expect, test } from 'vitest';
import { analyzeRouteLegs } from '../../geo/climate/routeClimateRisk';
import { addDaysFormatted, calendarDate, fractionalMonth, fuelEstimate, passageTime } from './routeStats';

test.each([
  { distanceNm: 100, time: '17h' },
  { distanceNm: 1000, time: '6.9d' },
  { distanceNm: 144, time: '1.0d' },
])('$distanceNm nm at 6 knots take $time', ({ distanceNm, time }) => {
  const { value, unit } = passageTime(distanceNm / 144);
  expect(value + unit).toBe(time);
});

test('100 nm at 5 knots and 3 litres an hour take 60 litres', () => {
  const { litres, gallons } = fuelEstimate(3, 100, 5);
  expect(litres).toBe(60);
  expect(gallons).toBeCloseTo(15.85, 2);
});

test.each([
  ['Pacific/Auckland', '2027-01-01'],
  ['Pacific/Tahiti', '2026-12-31'],
])('a passage begins on the date in %s', (zone, date) =>
  expect(calendarDate(Date.parse('2026-12-31T19:30Z'), zone)).toBe(date),
);

test('2.6 days after 30 March is 2 April', () => {
  expect(addDaysFormatted('2025-03-30', 2.6, 'en')).toBe('2 Apr 2025');
  expect(addDaysFormatted('2025-03-30', 2.6, 'fr')).toBe('2 avr. 2025');
});

test.each([
  { departure: '2025-12-01', months: [12, 12] },
  { departure: '2025-12-23', months: [12, 1] },
])('legs of 10 days from $departure are judged by the months they are sailed in', ({ departure, months }) => {
  const waypoints = [0, 24, 48].map((lng) => ({ lat: 0, lng })); // 1441 nm each
  const legs = analyzeRouteLegs({ waypoints }, fractionalMonth(departure), 6);
  expect(legs.map((leg) => leg.fromMonth)).toEqual(months);
});
