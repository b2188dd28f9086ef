/*
 * Measures how well `gaugeOfWater` picks a gauge, by comparing the times of the moon's high water.
 * Each suitable gauge is hidden in turn and the search is asked for another at its position; the
 * difference in phase between the two gives the miss in minutes. Fixed places and a point in
 * mid-ocean check single answers.
 */
import type { Station } from '@neaps/tide-database';
import { expect, test } from 'vitest';
import { gaugeOfWater } from './gaugeOfWater';
import { gaugeName, gaugesInUse } from './gauges';

const moonTide = ({ harmonic_constituents }: Station) =>
  harmonic_constituents.find(({ name }) => name === 'M2') ?? { amplitude: 0, phase: 0 };

const DEGREES_AN_HOUR = 28.984;

/** How much later or earlier the moon's high water comes at one gauge than at the other. */
function minutesApart(a: Station, b: Station): number {
  // Phases are on a circle: 350° and 10° differ by 340°, but the shorter way is 20°, or about 41
  // minutes.
  const apart = Math.abs(moonTide(a).phase - moonTide(b).phase) % 360;
  return (Math.min(apart, 360 - apart) / DEGREES_AN_HOUR) * 60;
}

test('a gauge left out is told by those of its own water: nine in ten of them to an hour', () => {
  // Gauges without this constituent have amplitude 0 and drop out here, so every phase compared
  // below is a real one.
  const asked = new Set(
    [...gaugesInUse()].filter((gauge) => gauge.type === 'reference' && moonTide(gauge).amplitude > 0.2),
  );
  const misses = { usa: [] as number[], elsewhere: [] as number[] };
  for (const gauge of [...asked].sort((a, b) => a.longitude - b.longitude)) {
    const at = { lat: gauge.latitude, lng: gauge.longitude };
    const neighbour = gaugeOfWater(at, (other) => asked.has(other) && other !== gauge);
    if (neighbour)
      misses[gauge.country_code === 'US' ? 'usa' : 'elsewhere'].push(minutesApart(gauge, neighbour.station));
  }
  const ninthOfTen = (minutes: number[]) =>
    minutes.sort((a, b) => a - b)[Math.floor(minutes.length * 0.9)] as number;
  // Gauges without a neighbour add no miss, so these minimum counts keep the limits below from
  // passing on a few easy cases.
  expect(misses.usa.length).toBeGreaterThan(800);
  expect(misses.elsewhere.length).toBeGreaterThan(500);
  // Straight lines alone miss by 80 and 35.
  expect(ninthOfTen(misses.usa)).toBeLessThan(65);
  expect(ninthOfTen(misses.elsewhere)).toBeLessThan(33);
});

// The first two places share a longitude and are only 0.09° of latitude apart, yet must get
// different gauges.
test.each([
  ['Manukau Harbour, six miles from the gauge at Auckland', -36.93, 174.77, 'Manukau'],
  ['Auckland', -36.84, 174.77, 'Auckland'],
  ['Sacramento, far up a river', 38.57, -121.5, 'Sacramento'],
  // The database calls it "Severn Bridge".
  ['Scarborough', 54.28, -0.39, 'Scarborough'],
])('the gauge of the same water: %s', (_, lat, lng, name) => {
  const found = gaugeOfWater({ lat, lng });
  expect(found && gaugeName(found.station)).toBe(name);
});

test('no gauge is near enough by water', () => {
  expect(gaugeOfWater({ lat: 45, lng: -30 })).toBeNull();
});
