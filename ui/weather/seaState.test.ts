/*
 * Checks the sea calculations with hand-worked figures: the cross-sea risk, the size, speed and
 * energy of waves, and the two comfort scales. The cases concentrate on edges such as north,
 * unknown values and the ends of each scale.
 */
import { expect, test } from 'vitest';
import { crossSeaRisk } from './crossSea';
import {
  comfortIndex,
  type SeaConditions,
  waveComfortScore,
  waveEnergy,
  wavePower,
  waveSpeedKn,
  waveSteepness,
} from './seaState';

/**
 * A base with nothing known, so that a comfort case names just the fields it is about.
 */
const unknown: SeaConditions = {
  waveHeight: null,
  wavePeriod: null,
  swellHeight: null,
  swellPeriod: null,
  swellDirection: null,
  windWaveHeight: null,
  windWaveDirection: null,
};

// `sea` lists the directions of swell and wind waves, then their heights in metres. From 350 to 10
// degrees must give 20, not 340.
test.each([
  {
    why: 'swell and wind waves 20 degrees apart across north',
    sea: [350, 10, 2, 2],
    angle: 20,
    risk: 'none',
  },
  { why: 'right angles', sea: [0, 90, 2, 2], angle: 90, risk: 'moderate' },
  { why: 'opposite high seas', sea: [0, 180, 1.5, 1.5], angle: 180, risk: 'high' },
  { why: 'opposite seas, one of them low', sea: [0, 180, 0.3, 2], angle: 180, risk: 'none' },
  { why: 'an unknown swell', sea: [null, 180, null, 2], angle: 0, risk: 'none' },
] as const)(
  '$why: a cross-sea risk of "$risk"',
  ({ sea: [swell, windWaves, swellM, windWaveM], angle, risk }) => {
    expect(crossSeaRisk(swell, windWaves, swellM, windWaveM)).toEqual({ angle, risk });
  },
);

// The wavelength is 9.81 × 8² / 2π = 99.9 m, so the steepness is 2 / 99.9 = 0.02.
test('a wave of 2 m and 8 s is 100 m long, runs at 24 kn, and a sea of that height carries 16 kW a metre', () => {
  expect(waveSteepness(2, 8)).toMatchObject({ steepness: 0.02, wavelengthM: 100 });
  // a significant height of 2 m: 1025 × 9.81 × 2² / 16 J/m²
  expect([waveEnergy(2), wavePower(2, 8), waveSpeedKn(8)]).toEqual([2.5, 15.7, 24.3]);
});

// 4 m on 56 m of wavelength is 0.071, above 1/15; 2.4 m on 42 m is 0.057, above 1/20. The sea of
// 0.8 m has 0.082 but is lower than 2 m.
test.each([
  [4, 6, 'breaks'],
  [2.4, 5.2, 'is steep'],
  [2, 8, 'is neither steep nor breaking'],
  [0.8, 2.5, 'is neither steep nor breaking'],
  [4, 0, 'is neither steep nor breaking'], // the period is unknown
])('a sea of %f m every %f s %s', (heightM, periodS, what) => {
  const { steep, breaking } = waveSteepness(heightM, periodS);
  // Breaking is asked first, since a breaking sea is reported as steep too.
  expect(breaking ? 'breaks' : steep ? 'is steep' : 'is neither steep nor breaking').toBe(what);
});

// The slight sea scores 100 - 12 = 88, and its index is 10 - 1.2 - 0.3 = 8.5. The swell's bonus
// and the breaking sea's deductions run past the scales and are cut off at their ends.
test.each([
  { why: 'an unknown sea', sea: {}, windKn: 22, score: 100, index: 9.2 }, // unknown values subtract nothing
  {
    why: 'a long low swell alone',
    sea: { swellHeight: 1.5, swellPeriod: 13 },
    windKn: 0,
    score: 100,
    index: 10,
  },
  { why: 'a slight sea', sea: { waveHeight: 1.2, wavePeriod: 8 }, windKn: 12, score: 88, index: 8.5 },
  { why: 'a high breaking sea', sea: { waveHeight: 10, wavePeriod: 4 }, windKn: 40, score: 0, index: 1 },
])('the comfort of $why is $score of 100, and $index of 10 with $windKn kn of wind', (row) => {
  const { sea, windKn, score, index } = row;
  expect(waveComfortScore({ ...unknown, ...sea })).toBe(score);
  expect(comfortIndex({ ...unknown, ...sea }, windKn).index).toBe(index);
});
