/*
 * Checks the protection scores against invented coastlines. Flags for land at the probes are
 * turned into sectors, on which single scores, open arcs, whole hours and the choice among hours
 * are then tested. The cases share two coastlines, one with land all round and one with land only
 * in the north; a case that needs another one builds its own or maps a copy.
 */
import { expect, test } from 'vitest';
import type { WeatherHour } from '../../weather/at/weatherAt';
import type { WaveState } from '../../weather/passage/weatherGrid';
import { dominantSea, leastSheltered, protectionHours, scoreShelterProtection } from './protection';
import { openArcs, SHELTER_SECTOR_COUNT, sectorProtectionScore, sectorsOf, shelterProbes } from './sectors';

/** Sectors of a place with land 400 m off at these bearings. */
const shelteredFrom = (...bearings: number[]) =>
  sectorsOf(
    Array.from({ length: SHELTER_SECTOR_COUNT * 10 }, (_, i) => {
      // Each sector has ten flags and the sectors lie 10° apart, so the index rounded down to a
      // ten is also the bearing: 204 is the fifth probe at 200°.
      return bearings.includes(Math.floor(i / 10) * 10) && i % 10 === 4; // the fifth of ten distances is 400 m
    }),
  );
const shelteredAllRound = shelteredFrom(...Array.from({ length: 36 }, (_, i) => i * 10));
/**
 * These nine sectors are just enough for a full score from 0°: the wind is tried from 340° to 20°,
 * and each try weighs two more sectors on either side.
 */
const shelteredFromNorth = shelteredFrom(320, 330, 340, 350, 0, 10, 20, 30, 40);

// The strength limits are exclusive: 15 keeps the factor 1, while 18 gets 0.92. Wind from 20° is
// also tried from 40°, where 50° and 60° are open, which leaves 0.1 + 0.2 + 0.4 = 0.7.
test.each([
  { why: 'full shelter in a breeze', sectors: shelteredAllRound, from: 200, strength: 15, score: 100 },
  { why: 'full shelter in a fresh breeze', sectors: shelteredAllRound, from: 200, strength: 18, score: 92 },
  { why: 'full shelter in a strong breeze', sectors: shelteredAllRound, from: 200, strength: 25, score: 85 },
  { why: 'full shelter in a gale', sectors: shelteredAllRound, from: 200, strength: 35, score: 70 },
  { why: 'no shelter in a calm', sectors: shelteredFrom(), from: 200, strength: 0, score: 100 },
  { why: 'wind from 355°, as from 0°', sectors: shelteredFromNorth, from: 355, strength: 10, score: 100 },
  { why: 'wind from 4°, as from 0°', sectors: shelteredFromNorth, from: 4, strength: 10, score: 100 },
  {
    why: 'wind that may back into the open side',
    sectors: shelteredFromNorth,
    from: 20,
    strength: 10,
    score: 70,
  },
  {
    why: 'a westerly gale, 20° from the mouth of a narrow bay,',
    sectors: shelteredAllRound.map((sector) => ({
      ...sector,
      protected: ![240, 250].includes(sector.bearing),
    })),
    from: 270,
    strength: 42,
    score: 28, // 0.7 in such a gale, for the 0.4 that is left where the wind blows in
  },
  { why: 'wind from the open side', sectors: shelteredFromNorth, from: 180, strength: 10, score: 0 },
])('$why scores $score', ({ sectors, from, strength, score }) => {
  // An exact comparison works because the function returns a whole number, without the error of
  // adding decimal weights.
  expect(sectorProtectionScore(sectors, from, strength)).toBe(score);
});

test('the positions checked for land lie 50 m to 3 km off, beginning in the north and going clockwise', () => {
  const probes = shelterProbes({ lat: 0, lng: 180 });
  expect(probes).toHaveLength(360);
  // The farthest one in the north, and the farthest in the east, beyond 180°. A degree has 111.19 km.
  expect(probes[9]?.lat).toBeCloseTo(3 / 111.19, 3);
  // Index 99 is the tenth probe of sector 9, at 90°. Starting at longitude 180, it must come out
  // negative.
  expect(probes[99]?.lng).toBeCloseTo(-180 + 3 / 111.19, 3);
});

// Arcs end at the middles of open sectors, so land from 320° to 40° leaves 50° to 310°.
test.each([
  { land: 'all round', sectors: shelteredAllRound, arcs: [] },
  { land: 'nowhere', sectors: shelteredFrom(), arcs: [[0, 350]] },
  { land: 'in the north', sectors: shelteredFromNorth, arcs: [[50, 310]] },
  {
    land: 'in the north-east and the south',
    sectors: shelteredFrom(20, 30, 180),
    arcs: [
      [190, 10],
      [40, 170],
    ],
  },
])('with land $land the open sides are $arcs', ({ sectors, arcs }) => {
  const openSides = openArcs(sectors).map(({ fromDeg, toDeg }) => [fromDeg, toDeg]);
  // Both lists are sorted as text, so the order in which the arcs are found doesn't matter.
  expect(openSides.sort()).toEqual(arcs.sort());
});

/**
 * Makes an hour in which at most wind and sea are known. A null argument stays null.
 */
const hour = (
  wind: [speed: number, direction: number] | null,
  sea: WaveState | null,
  timeMs = 0,
): WeatherHour => {
  const origin = { source: 'forecast', fetchedAt: 0 } as const;
  return {
    timeMs,
    current: null,
    seaLevel: null,
    pressure: null,
    rain: null,
    wind: wind && { value: { speed: wind[0], direction: wind[1], gust: null }, ...origin },
    sea: sea && { value: sea, ...origin },
  };
};

// Wind from 0° scores 100 and a metre of sea from 180° scores 0, hence 0.7 * 100 + 0.3 * 0 = 70. A
// sea that can't be scored leaves the wind's score alone.
test.each([
  { why: 'wind and sea', wind: [10, 0], sea: { height: 1, direction: 180 }, scores: [100, 0, 70] },
  { why: 'an unknown sea', wind: [10, 0], sea: null, scores: [100, null, 100] },
  { why: 'a sea of unknown direction', wind: [10, 0], sea: { height: 1 }, scores: [100, null, 100] },
  { why: 'an unknown wind', wind: null, sea: { height: 1, direction: 0 }, scores: null },
] as const)('$why scores $scores for wind, sea and overall', ({ wind, sea, scores }) => {
  // The wind is copied because `as const` makes it a readonly tuple, which `hour` doesn't accept.
  const result = scoreShelterProtection(shelteredFromNorth, hour(wind && [wind[0], wind[1]], sea));
  expect(result && [result.windScore, result.swellScore, result.overallScore]).toEqual(scores);
});

test('the swell counts only if it is higher than the total sea', () => {
  const sea = { height: 1.4, direction: 180, swellHeight: 2.1, swellDirection: 200 };
  expect(dominantSea(sea)).toEqual({ heightM: 2.1, fromDeg: 200 });
  // At equal heights the total sea counts, with its own direction.
  expect(dominantSea({ ...sea, swellHeight: 1.4 })).toEqual({ heightM: 1.4, fromDeg: 180 });
});

test('the least sheltered hour is the one after a wind shift; an hour without known wind doesn’t count', () => {
  const hours = protectionHours(shelteredFromNorth, [
    hour([10, 0], null, 1),
    hour(null, null, 2),
    hour([10, 180], null, 3),
  ]);
  expect(leastSheltered(hours)?.timeMs).toBe(3);
});

test('a bay is judged by the wind and the sea that run into it, though another witness tells of stronger ones over land', () => {
  const strongest = hour([31, 0], { height: 2, direction: 0 });
  const open = hour([30, 180], { height: 1.2, direction: 180 });
  const { wind, sea } = strongest;
  // The stronger wind and sea come from the sheltered north and score 70 and 92. The weaker ones
  // from 180° score 0, so they are chosen, and their 1.2 m is the only sea that counts as running
  // in.
  const [judged] = protectionHours(shelteredFromNorth, [
    {
      ...strongest,
      wind: wind && { ...wind, said: [wind, open.wind ?? wind] },
      sea: sea && { ...sea, said: [sea, open.sea ?? sea] },
    },
  ]);
  expect(judged).toMatchObject({
    scores: { overallScore: 0 },
    wind: { value: { speed: 30 } },
    rollingM: 1.2,
  });
});
