import { expect, test } from 'vitest';
import { computeCpaTcpa } from './collision';

/** On the equator, where a degree has 60 miles to all sides. Offsets in miles east and north of the own vessel. */
const ship = (east: number, north: number, cog: number, sog: number) => ({
  lat: north / 60,
  lng: east / 60,
  cog,
  sog,
});

test.each([
  // 6 NM apart, closing at 6 + 12 kn
  { situation: 'from ahead', target: ship(0.1, 6, 180, 12), sog: 6, cpa: 0.1, tcpa: 20 },
  // both 5 NM from where their courses cross
  { situation: 'from starboard', target: ship(5, 5, 270, 10), sog: 10, cpa: 0, tcpa: 30 },
  // 2 NM at 16 - 10 kn
  { situation: 'from astern', target: ship(0.3, -2, 0, 16), sog: 10, cpa: 0.3, tcpa: 20 },
  { situation: 'drawing away', target: ship(0, -1, 180, 10), sog: 10, cpa: 1, tcpa: 0 },
  { situation: 'keeping company', target: ship(1, 0, 0, 10), sog: 10, cpa: 1, tcpa: 0 },
])('the closest approach of a ship $situation is $cpa NM, in $tcpa min', ({ target, sog, cpa, tcpa }) => {
  const closest = computeCpaTcpa(ship(0, 0, 0, sog), target);
  expect(closest.cpa).toBeCloseTo(cpa, 3);
  expect(closest.tcpa).toBeCloseTo(tcpa, 3);
});

test('ships on both sides of 180° are near each other', () => {
  const closest = computeCpaTcpa(
    { lat: 0, lng: 179.95, cog: 90, sog: 6 },
    { lat: 0, lng: -179.95, cog: 270, sog: 6 },
  );
  expect(closest).toMatchObject({ cpa: expect.closeTo(0, 5), tcpa: expect.closeTo(30, 3) });
  expect(Math.abs(closest.cpaLng)).toBeCloseTo(180, 5);
});
