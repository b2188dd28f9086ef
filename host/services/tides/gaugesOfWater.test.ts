import type { Station } from '@neaps/tide-database';
import { expect, test } from 'vitest';
import { gaugeName, gaugesInUse } from './gauges';
import { gaugeOfWater } from './gaugesOfWater';

const moonTide = ({ harmonic_constituents }: Station) =>
  harmonic_constituents.find(({ name }) => name === 'M2') ?? { amplitude: 0, phase: 0 };

/** Speed of the moon's tide (M2): 360° from one high water to the next. */
const DEGREES_AN_HOUR = 28.984;

/** Difference between the times of the moon's high water at two gauges. */
function minutesApart(a: Station, b: Station): number {
  const phaseDifference = Math.abs(moonTide(a).phase - moonTide(b).phase) % 360;
  return (Math.min(phaseDifference, 360 - phaseDifference) / DEGREES_AN_HOUR) * 60;
}

test.each([
  // If the gauge were chosen by its distance in a straight line, these would be 71 and 44 minutes.
  { where: 'in the USA', isThere: (country: string) => country === 'US', places: 150, minutes: 65 },
  { where: 'elsewhere', isThere: (country: string) => country !== 'US', places: 130, minutes: 41 },
])(
  'at nine of ten places $where without a gauge of their own, high water is within about an hour of that at the chosen gauge',
  ({ isThere, places, minutes }) => {
    const referenceGauges = new Set(
      [...gaugesInUse()].filter((gauge) => gauge.type === 'reference' && moonTide(gauge).amplitude > 0.2),
    );
    // Every fourth degree of longitude: the ways by water from all gauges would take half a minute.
    const sample = [...referenceGauges].filter(
      ({ country_code, longitude }) => isThere(country_code) && Math.floor(longitude) % 4 === 0,
    );
    // By longitude, so that neighbours share what the program caches of their waters.
    const misses = sample
      .sort((a, b) => a.longitude - b.longitude)
      .flatMap((gauge) => {
        const position = { lat: gauge.latitude, lng: gauge.longitude };
        const neighbour = gaugeOfWater(
          position,
          (station) => referenceGauges.has(station) && station !== gauge,
        );
        return neighbour ? minutesApart(gauge, neighbour.station) : [];
      });
    expect(misses.length).toBeGreaterThan(places);
    expect(misses.sort((a, b) => a - b)[Math.floor(misses.length * 0.9)]).toBeLessThan(minutes);
  },
);

test.each([
  ['Manukau Harbour, six miles from the gauge at Auckland', -36.93, 174.77, 'Manukau'],
  ['Auckland', -36.84, 174.77, 'Auckland'],
  ['Sacramento, far up a river', 38.57, -121.5, 'Sacramento'],
  ['Port Canaveral, behind its mole', 28.409, -80.61, 'Port Canaveral (Trident Pier)'],
  ['Newcastle, up the Tyne, whose gauge is at its mouth', 54.97, -1.6, 'North Shields'],
  ['Buenos Aires', -34.6, -58.366, 'Buenos Aires'],
  ['Hamburg, not that of a creek', 53.54, 9.966, 'Cranz'],
  // The database wrongly names this gauge "Severn Bridge".
  ['Scarborough', 54.28, -0.39, 'Scarborough'],
])('the gauge of the same water is chosen: %s', (_, lat, lng, name) => {
  const gauge = gaugeOfWater({ lat, lng });
  expect(gauge && gaugeName(gauge.station)).toBe(name);
});

test('there is no gauge in the middle of the ocean', () => {
  expect(gaugeOfWater({ lat: 45, lng: -30 })).toBeNull();
});
