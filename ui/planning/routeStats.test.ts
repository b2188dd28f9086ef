import { expect, test } from 'vitest';
import { addDaysFormatted, fuelEstimate, litresPerHourOf, passageTime } from './routeStats';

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
  ['4,5', 4.5],
  ['', 0],
  ['-2', 0],
])('a consumption of "%s" is %d', (text, litres) => expect(litresPerHourOf(text)).toBe(litres));

test('2.6 days after 30 March is 2 April', () => {
  expect(addDaysFormatted('2025-03-30', 2.6, 'en')).toBe('Apr 2, 2025');
  expect(addDaysFormatted('2025-03-30', 2.6, 'fr')).toBe('2 avr. 2025');
});
