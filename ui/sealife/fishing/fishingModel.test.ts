/*
 * Pins the fishing scores to fixed numbers, and with them the ranking of species, the shift of
 * seasons, the moon's phase and the slope of the sea. The scoring tests lay a few conditions over
 * `UNKNOWN`, where null keeps a factor out of the mean. Latitude, month and moon phase are never
 * null, so they count even where a test doesn't name them: 48° north, July, full moon.
 */
import { expect, test } from 'vitest';
import {
  FISHING_SPECIES,
  type FishingEnvironment,
  isInSeason,
  moonPhaseFraction,
  scoreAllSpecies,
  scoreSpeciesAtCell,
  slopeOf,
} from './fishingModel';

/** `sst` is the sea's surface temperature, `chl` chlorophyll, `ssh` the sea's height, `mhw` a marine heatwave. */
const UNKNOWN: FishingEnvironment = {
  lat: 48,
  gatheredMs: 0,
  month: 7,
  moonPhase: 0.5,
  sstC: null,
  chlMgM3: null,
  depthM: null,
  sshM: null,
  sshGradientMperKm: null,
  mhwCategory: null,
  recorded: new Map(),
};
const species = (id: string) => {
  const result = FISHING_SPECIES.find((candidate) => candidate.id === id);
  if (!result) throw new Error(id);
  return result;
};

// The tuna, step by step: 26 °C is 2 above its optimum, exp(−4/18) = 0.801; chlorophyll gives
// 0.992, depth 1 − 100/450 = 0.778, season and full moon 1 each. Weighted, that is 0.895. The
// front adds 0.12 × 0.5 and the heatwave takes 0.1, which leaves 0.855.
test.each([
  {
    why: 'a mackerel in ideal conditions',
    id: 'mackerel',
    conditions: { month: 6, sstC: 14, chlMgM3: 1, depthM: 100, mhwCategory: 0 },
    score: 0.95, // the moon makes up 0.1 of the score, and half of that where a species doesn't depend on it
    drivers: 'sst chl depth season',
  },
  {
    why: 'a tuna at a front in a severe heatwave',
    id: 'tuna',
    conditions: { month: 8, sstC: 26, chlMgM3: 0.1, depthM: 100, sshGradientMperKm: 0.001, mhwCategory: 3 },
    score: 0.8553,
    drivers: 'sst chl season moon sshFront mhwHostile',
  },
  {
    why: 'a mahi-mahi in water of 12 °C',
    id: 'mahi',
    conditions: { month: 8, sstC: 12, chlMgM3: 0.3, depthM: 200, mhwCategory: 0 },
    score: 0,
    drivers: 'sstHostile chl depth season',
  },
  {
    why: 'a mackerel of which some factors are unknown',
    id: 'mackerel',
    conditions: { month: 6, sstC: 14 },
    score: (0.35 + 0.2 + 0.05) / 0.65, // the weights of temperature, season and half the moon, divided by those of all three
    drivers: 'sst season',
  },
])('the score of $why', ({ id, conditions, score, drivers }) => {
  const result = scoreSpeciesAtCell(species(id), { ...UNKNOWN, ...conditions });
  expect(result.score).toBeCloseTo(score, 4);
  expect(result.drivers.join(' ')).toBe(drivers);
});

test('there is no score without a water temperature, nor where the species was never recorded', () => {
  expect(scoreAllSpecies(UNKNOWN, []).map(({ score }) => score)).toEqual([null, null, null, null, null]);
  const recorded = new Map(FISHING_SPECIES.map(({ id }) => [id, id === 'mahi']));
  const fiji = { ...UNKNOWN, lat: -18, sstC: 20, recorded };
  // The mahi-mahi leads although the tuna precedes it in the species list, since species without a
  // score sink to the end.
  expect(scoreAllSpecies(fiji, []).map(({ species: { id }, score }) => [id, score !== null])[0]).toEqual([
    'mahi',
    true,
  ]);
  expect(scoreSpeciesAtCell(species('seabass'), fiji)).toMatchObject({ score: null, isRecorded: false });
});

test('a species known to live here is listed before one with a better score that may not live here', () => {
  const recorded = new Map([['mackerel', true]]);
  // At 20 °C the mackerel gets about 0.63 and the sea bass 0.85, but the sea bass has no entry in
  // `recorded` and so ranks second.
  const scores = scoreAllSpecies({ ...UNKNOWN, sstC: 20, recorded }, ['mackerel', 'seabass']);
  expect(scores.map(({ species: { id } }) => id)).toEqual(['mackerel', 'seabass']);
  expect(scores[0]?.score).toBeLessThan(scores[1]?.score ?? 0);
});

test('south of the equator the season is six months later', () => {
  const months = (lat: number) =>
    Array.from({ length: 12 }, (_, i) => i + 1).filter((month) => isInSeason(species('tuna'), month, lat));
  expect(months(45)).toEqual([6, 7, 8, 9, 10]);
  // December becomes (12 + 5) % 12 + 1 = 6, the first month of the tuna's season, and April
  // becomes 10, its last.
  expect(months(-37)).toEqual([1, 2, 3, 4, 12]);
});

// The solar eclipse of August 2026, and the full moon of Christmas.
test.each([
  ['2026-08-12T17:37Z', 0],
  ['2026-12-24T01:28Z', 0.5],
])('the phase of the moon at %s is %s', (time, phase) => {
  // Phases wrap round: 0.99 is just 0.01 from new moon, hence the smaller of the two distances.
  // The tolerance is about 18 hours, as real moons stray from the mean month that the model counts
  // in.
  const off = Math.abs(moonPhaseFraction(Date.parse(time)) - phase);
  expect(Math.min(off, 1 - off)).toBeLessThan(0.025);
});

test('the slope of the sea surface is null if one of the four heights around the place is missing', () => {
  expect(slopeOf(0, [0.1, 0, 0, 0])).toBeCloseTo(0.1 / 55.5, 6); // the heights are taken half a degree apart
  expect(slopeOf(0, [0.1, 0, null, 0])).toBeNull();
});
