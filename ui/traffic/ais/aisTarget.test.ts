import { expect, test } from 'vitest';
import { type AisTarget, aisVesselTypeLabel, deadReckoned, distressBeacon } from './aisTarget';

const target: AisTarget = {
  mmsi: 1,
  name: '',
  vesselType: 0,
  state: null,
  heading: null,
  lat: 0,
  lng: 179.95,
  cog: 90,
  sog: 12,
  timestamp: 0,
};

test('dead reckoning moves a ship along its course, also across 180°, but not without a course', () => {
  const later = deadReckoned(target, 30 * 60_000);
  expect(later.lat).toBeCloseTo(0, 5);
  expect(later.lng).toBeCloseTo(-179.95, 3); // 6 NM on
  expect(deadReckoned({ ...target, cog: null }, 60_000)).toMatchObject({ lng: 179.95 });
});

test.each([
  [36, 'Sailing'],
  [35, 'Fishing'],
  [38, 'Fishing'],
  [45, 'HSC'], // high-speed craft
  [0, 'Other'],
])('the AIS ship type %i is called "%s"', (code, label) =>
  expect(aisVesselTypeLabel(code)).toEqual(expect.arrayContaining([label])),
);

test('a distress beacon is recognised by its MMSI', () => {
  // 972 is the prefix of man-overboard beacons, 227 that of French ships.
  expect(distressBeacon(972123456)).toEqual(expect.arrayContaining(['Distress: person in the water']));
  expect(distressBeacon(227000001)).toBeNull();
});
