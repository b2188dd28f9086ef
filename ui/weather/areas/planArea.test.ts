/*
 * Checks the step that is chosen for a forecast grid and the nodes that remain for fetching, from
 * small coastal boxes to a whole ocean and across 180°.
 */
import { beforeAll, expect, test } from 'vitest';
import { isLand } from '../../../common/land/landTest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { areaAround, nodesOf } from '../passage/lattice';
import { forecastGridStep, planArea } from './planArea';

// `isLand` needs the land data, which `planArea` doesn't load itself.
beforeAll(ensureLandLoaded);

test('a grid has at least eight steps across its shorter side, but none shorter than 0.1 degrees', () => {
  // An eighth of the shorter side is 2.5°, which is rounded down to 2°. Below, 0.2 / 8 = 0.025 is
  // raised to the minimum of 0.1.
  expect(forecastGridStep({ south: 0, west: 0, north: 20, east: 40 })).toBe(2);
  expect(forecastGridStep({ south: 0, west: 0, north: 0.2, east: 1 })).toBe(0.1);
});

const overAtlantic = [
  { lat: 28, lng: -16 },
  { lat: 13, lng: -60 },
];
/**
 * These points are 7° apart across 180°, not 353°.
 */
const acrossDateLine = [
  { lat: -18, lng: 178 },
  { lat: -21, lng: -175 },
];

test.each([
  {
    area: 'from Brest to A Coruña',
    box: { south: 41.4, west: -10.4, north: 50.4, east: -2.5 },
    stepDeg: 0.5,
  },
  { area: 'of the North Atlantic', box: { south: 10, west: -80, north: 60, east: 0 }, stepDeg: 6 },
  { area: 'of a passage over the Atlantic', box: areaAround(overAtlantic, 'usual'), stepDeg: 2.5 },
  { area: 'of a passage across 180°', box: areaAround(acrossDateLine, 'usual'), stepDeg: 1 },
])('the grid $area leaves out land and stays within the limits of the service', ({ box, stepDeg }) => {
  const { lattice, atSea } = planArea(box, isLand);
  expect(lattice.latStep).toBe(stepDeg);
  // Only nodes at sea count, because those on land aren't requested.
  expect(atSea.length).toBeLessThanOrEqual(263); // they cost 579 units, and the service allows 600 a minute
  const places = nodesOf(lattice);
  expect(atSea.some((node) => isLand(places[node]?.lat ?? 0, places[node]?.lng ?? 0))).toBe(false);
});
