import { expect, test } from 'vitest';
import { classifyColregEncounter, computeCpaTcpa } from './collision';

/** On the equator, where a degree has 60 miles to all sides. Offsets in miles east and north of the own vessel. */
const at = (east: number, north: number) => ({ lat: north / 60, lng: east / 60 });
const own = (sog: number) => ({ ...at(0, 0), cog: 0, sog });
const ship = (east: number, north: number, cog: number, sog: number, state: string | null = null) => ({
  ...at(east, north),
  ...{ cog, sog, state, vesselType: 0 },
});

test.each([
  // 6 NM apart, closing at 6 + 12 kn
  { why: 'head-on', target: ship(0.1, 6, 180, 12), sog: 6, cpa: 0.1, tcpa: 20, type: 'head-on', gives: true },
  // both 5 NM from where their ways cross
  {
    why: 'from starboard',
    target: ship(5, 5, 270, 10),
    sog: 10,
    cpa: 0,
    tcpa: 30,
    type: 'crossing-give-way',
    gives: true,
  },
  {
    why: 'from port',
    target: ship(-5, 5, 90, 10),
    sog: 10,
    cpa: 0,
    tcpa: 30,
    type: 'crossing-stand-on',
    gives: false,
  },
  {
    why: 'from port under sail',
    target: ship(-5, 5, 90, 10, 'sailing'),
    sog: 10,
    cpa: 0,
    tcpa: 30,
    type: 'crossing-give-way',
    gives: true,
  },
  {
    why: 'head-on, fishing',
    target: ship(0.1, 6, 180, 12, 'fishing'),
    sog: 6,
    cpa: 0.1,
    tcpa: 20,
    type: 'crossing-give-way',
    gives: true,
  },
  // 2 NM at 10 - 4 and at 16 - 10 kn
  {
    why: 'overtaken',
    target: ship(0.3, 2, 0, 4),
    sog: 10,
    cpa: 0.3,
    tcpa: 20,
    type: 'overtaking',
    gives: true,
  },
  {
    why: 'overtaken under sail',
    target: ship(0.3, 2, 0, 4, 'sailing'),
    sog: 10,
    cpa: 0.3,
    tcpa: 20,
    type: 'overtaking',
    gives: true,
  },
  {
    why: 'overtaking us',
    target: ship(0.3, -2, 0, 16),
    sog: 10,
    cpa: 0.3,
    tcpa: 20,
    type: 'being-overtaken',
    gives: false,
  },
  { why: 'drawing away', target: ship(0, -1, 180, 10), sog: 10, cpa: 1, tcpa: 0, type: 'safe', gives: false },
  {
    why: 'keeping company',
    target: ship(1, 0, 0, 10),
    sog: 10,
    cpa: 1,
    tcpa: 0,
    type: 'crossing-give-way',
    gives: true,
  },
])('a ship $why comes within $cpa NM in $tcpa min: $type', ({ target, sog, cpa, tcpa, type, gives }) => {
  const closest = computeCpaTcpa(own(sog), target);
  expect(closest.cpa).toBeCloseTo(cpa, 3);
  expect(closest.tcpa).toBeCloseTo(tcpa, 3);
  expect(classifyColregEncounter(own(sog), target)).toMatchObject({ encounterType: type, isGiveWay: gives });
});

test('ships on both sides of 180° are near each other', () => {
  const closest = computeCpaTcpa(
    { lat: 0, lng: 179.95, cog: 90, sog: 6 },
    { lat: 0, lng: -179.95, cog: 270, sog: 6 },
  );
  expect(closest).toMatchObject({ cpa: expect.closeTo(0, 5), tcpa: expect.closeTo(30, 3) });
  expect(Math.abs(closest.cpaLng)).toBeCloseTo(180, 5);
});
