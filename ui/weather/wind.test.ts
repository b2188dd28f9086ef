import { expect, test } from 'vitest';
import { windBarbFeathers, windBarbSvg } from './wind';

// A pennant stands for 50 kn, a full line for 10 and a half line for 5. The speed is rounded to 5 kn.
test.each([
  [2.5, { pennants: 0, full: 0, half: 1 }],
  [7.5, { pennants: 0, full: 1, half: 0 }],
  [47.5, { pennants: 1, full: 0, half: 0 }],
  [65, { pennants: 1, full: 1, half: 1 }],
])('%d kn are drawn as %o', (windKn, feathers) => {
  expect(windBarbFeathers(windKn)).toEqual(feathers);
});

test('the wind barb of a calm has no staff, and only gusts well above the wind add a ring', () => {
  expect(windBarbSvg(2.4, 90, 20, 40)).not.toContain('rotate');
  expect(windBarbSvg(10, 90, 13, 40)).not.toContain('dasharray');
  expect(windBarbSvg(10, 90, 13.1, 40)).toContain('dasharray');
});

test('the feathers of a wind barb are on the other side south of the equator', () => {
  expect(windBarbSvg(10, 90, 0, 40)).not.toContain('scale');
  expect(windBarbSvg(10, 90, 0, 40, true)).toContain('rotate(90 20 20) translate(40) scale(-1 1)');
});
