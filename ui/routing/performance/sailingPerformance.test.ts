/*
 * Checks the comparison with the polar on a simulated passage of three legs, and the estimates of
 * sail area and heel beneath it. The wind is uniform in each case, so the wind angle of a leg
 * follows from its course alone. Expected figures are rounded polar speeds, hence the loose
 * tolerances.
 */
import { expect, test } from 'vitest';
import { effectiveSailArea, estimateHeelAngle } from '../../onboard/ship/heel';
import { biscayFile, biscayPassage, type calm } from '../passage/biscayForTests';
import { simulatePassage } from '../passage/simulatePassage';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import type { Polar } from '../polar/polar';
import { computeSailingPerformance } from './sailingPerformance';

const polar = BUILTIN_POLARS[0] as Polar;
const [south, north, east] = [
  { lat: 44, lng: -6 },
  { lat: 47, lng: -6 },
  { lat: 47, lng: -4.5 },
];
/**
 * The legs join up: 3° of latitude south, or 180 miles, the same way back north, then east. With
 * the wind from the north they are a run, a beat and a reach.
 */
const legs = [
  [north, south],
  [south, north],
  [north, east],
];
/**
 * A shorter lastHour makes the forecast end under way, which leaves the later legs in unknown
 * wind.
 */
const performed = (weather: typeof calm, lastHour = 96, speedKn = 6) =>
  computeSailingPerformance(
    polar,
    simulatePassage(biscayPassage(biscayFile(weather, lastHour), { polar, legs })).legs,
    speedKn,
  );

test('running, beating and reaching are each compared with the polar speed at the steered wind angle', () => {
  const { legs: performances, bestLeg, worstLeg, overall } = performed(() => ({ windKn: 12, wavesM: 0 }));
  const targets = performances.map(({ underSail }) => [underSail?.twa, underSail?.targetSpeed]);
  expect(targets[0]).toEqual([expect.closeTo(180, 0), expect.closeTo(5, 1)]);
  // The course leads straight into the wind, but the boat tacks: the target belongs to the steered
  // 45°, not to the slower progress north.
  expect(targets[1]).toEqual([expect.closeTo(45, 0), expect.closeTo(5.3, 1)]);
  expect(targets[2]).toEqual([expect.closeTo(90, 0), expect.closeTo(6.8, 1)]);
  expect(performances[1]?.motoringHours).toBe(0);
  expect(performances[2]?.underSail?.efficiency).toBeCloseTo(600 / 6.8, 0); // percent: 6 knots are planned
  // The same 6 knots are held against each target, so the lowest target wins: 6 / 5 is 120%, 6 /
  // 5.3 about 113% and 6 / 6.8 about 88%.
  expect([bestLeg?.legIndex, worstLeg?.legIndex]).toEqual([0, 2]);
  const miles = performances.map(
    ({ distanceNm, sailingHours, motoringHours, unknownHours }) =>
      (distanceNm * sailingHours) / (sailingHours + motoringHours + unknownHours),
  );
  const weighted = performances.map(({ underSail }, i) => (underSail?.efficiency ?? 0) * (miles[i] ?? 0));
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
  // The percentages are averaged by miles under sail; 600 divided by the mean target would give
  // another number.
  expect(overall?.efficiency).toBeCloseTo(sum(weighted) / sum(miles));
});

test('motored legs and legs in unknown wind have no efficiency, and don’t count in the averages', () => {
  const still = performed(() => ({ windKn: 2, wavesM: 0 }));
  expect(still).toMatchObject({ overall: null, bestLeg: null });
  // Zero unknown hours show that the engine, not a gap in the forecast, is why there are no
  // figures.
  expect(still.legs[0]).toMatchObject({ underSail: null, unknownHours: 0 });
  const short = performed(() => ({ windKn: 12, wavesM: 0 }), 24);
  expect(short.legs[2]).toMatchObject({ underSail: null, sailingHours: 0, motoringHours: 0 });
  // At about 5 knots the first 180 miles take some 36 hours, so 24 hours of forecast end within
  // the run. It alone makes up the mean, and one leg is too few for a worst.
  expect(short.overall?.targetSpeed).toBeCloseTo(5, 1);
  expect(short.worstLeg).toBeNull();
});

// The typical boat has a mainsail of 35 m², a genoa of 30 m² and a spinnaker of 80 m².
test.each([
  { tws: 12, twa: 120, area: 35 + 0.7 * 80 },
  { tws: 20, twa: 60, area: 65 },
  { tws: 40, twa: 90, area: 0.3 * 35 },
])('$area m² of sail are set in $tws kn at $twa°', ({ tws, twa, area }) => {
  expect(effectiveSailArea(undefined, twa, tws)).toBeCloseTo(area);
});

test('a boat straight before the wind doesn’t heel, and the estimated heel never exceeds 45°', () => {
  expect(estimateHeelAngle(20, 180)).toBe(0);
  // Hitting exactly 45 shows that the limit applies, not the raw estimate.
  expect(estimateHeelAngle(25, 90, { displacement: 2000 })).toBe(45);
});
