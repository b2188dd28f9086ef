import { expect, test } from 'vitest';
import { type AisTarget, aisVesselTypeLabel, distressBeacon, reckonedOn } from './aisTarget';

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

test('a ship goes on as it last told, also across 180°; without a course it stays where it was', () => {
  const later = reckonedOn(target, 30 * 60_000);
  expect(later.lat).toBeCloseTo(0, 5);
  expect(later.lng).toBeCloseTo(-179.95, 3); // 6 NM on
  expect(reckonedOn({ ...target, cog: null }, 60_000)).toMatchObject({ lng: 179.95 });
});

test.each([
  [36, 'Sailing'],
  [35, 'Fishing'],
  [38, 'Fishing'],
  [45, 'HSC'],
  [0, 'Other'],
])('type %i is "%s"', (code, label) =>
  expect(aisVesselTypeLabel(code)).toEqual(expect.arrayContaining([label])),
);

test('a beacon in distress is no ship', () => {
  expect(distressBeacon(972123456)).toEqual(expect.arrayContaining(['Distress: person in the water']));
  expect(distressBeacon(227000001)).toBeNull();
});
