/*
 * Checks coordinates in degrees and minutes: the carry into the next degree, the hemisphere
 * letters and the French form.
 */
import { expect, test } from 'vitest';
import { formatDegMin } from './format';

// 43.99999° is 263999.94 hundredths of a minute, rounded to 264000: 44°00.00′.
test.each([
  [43.5, true, '43°30.00′N'],
  [-5.01, false, '5°00.60′W'],
  [43.99999, true, '44°00.00′N'],
  [0, false, '0°00.00′E'],
  [-33.999999, true, '34°00.00′S'],
])('%d° is formatted in degrees and minutes', (value, isLatitude, text) => {
  expect(formatDegMin(value, isLatitude)).toBe(text);
});

test('in French a coordinate has a decimal comma, and O for west', () => {
  expect(formatDegMin(-4.5883, false, 'fr')).toBe('4°35,30′O');
});
