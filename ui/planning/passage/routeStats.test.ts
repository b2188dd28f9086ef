import { expect, test } from 'vitest';
import { fractionalMonth, fuelEstimate } from './routeStats';

test('100 nm at 5 knots and 3 litres an hour take 60 litres', () => {
  const { litres, gallons } = fuelEstimate(3, 100, 5);
  expect(litres).toBe(60);
  expect(gallons).toBeCloseTo(15.85, 2);
  expect(fuelEstimate(3, 100, 5, 25).litres).toBe(75); // the forecast makes her motor more slowly
});

test('16 June is the middle of month 6', () => expect(fractionalMonth(Date.UTC(2026, 5, 16))).toBe(6.5));
