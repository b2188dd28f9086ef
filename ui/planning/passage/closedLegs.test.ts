import { expect, test } from 'vitest';
import { closedSamples, detectLandCrossings } from './closedLegs';

const position = (lat: number, lng: number) => ({ lat, lng });

test.each([
  {
    leg: 'over the Florida Keys',
    from: position(24.4, -81.2),
    to: position(25.1, -81),
    met: [24.71, -81.11],
  },
  { leg: 'over Cape Cod', from: position(41.9, -69.8), to: position(41.9, -70.4), met: [41.9, -69.96] },
  {
    leg: 'over Taveuni, across 180°',
    from: position(-16.95, 179.7),
    to: position(-16.95, -179.7),
    met: [-16.95, 179.89],
  },
  { leg: 'out of La Rochelle, which is on land in the coarse coastline', from: position(46.15, -1.16), to: position(46.07, -1.9), met: null }, // biome-ignore format: a row of the table
  { leg: 'past the Pointe du Raz', from: position(48, -4.85), to: position(48.09, -4.7), met: null },
])('the first land on a leg $leg: $met', async ({ from, to, met }) => {
  const legs = await detectLandCrossings([position(from.lat, from.lng), from, to]);
  const samples = legs.flatMap(closedSamples);
  expect(samples.every(({ legIndex }) => legIndex === 1)).toBe(true);
  const [first] = samples;
  if (!met) return expect(first).toBeUndefined();
  expect(first?.sampleLat).toBeCloseTo(met[0] as number, 1);
  expect(first?.sampleLng).toBeCloseTo(met[1] as number, 1);
});
