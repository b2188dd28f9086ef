import { expect, test } from 'vitest';
import { loadClimatology } from '../geo/climate/climatology';
import { BUILTIN_POLARS } from '../routing/polar/builtinPolars';
import { ROUTES } from './passages';
import { computeRouteScore, computeRouteScores, pilotConditionsScore } from './routeScore';

const climatology = await loadClimatology();
const levelsInMonth = (month: number) => {
  const scores = computeRouteScores(ROUTES, month, null, climatology);
  return (ids: RegExp) => [...scores].flatMap(([id, { level }]) => (ids.test(id) ? [`${id} ${level}`] : []));
};

test('a month with tropical storms is never good, whatever its mean wind', () => {
  const september = levelsInMonth(9);
  // Passages to and through the Caribbean, and three through the typhoons of the north-west Pacific.
  const stormy = september(/^(AN1(0[1-9]|1[1-5]|2[1-468])|PN(23|25|31))$/);
  expect(stormy.length).toBeGreaterThan(20);
  expect(stormy.filter((row) => !row.endsWith(' poor'))).toEqual([]);
  // Yachts leave New England for Bermuda in June, among the first storms.
  expect(levelsInMonth(6)(/^AN141$/)).toEqual(['AN141 fair']);
});

test('a passage with gales, hurricanes, ice or attacks is never good', () => {
  const [polar] = BUILTIN_POLARS;
  const levelOf = (id: string, month: number) => {
    const route = ROUTES.find((passage) => passage.id === id);
    return route && computeRouteScore(route, month, polar ?? null, climatology)?.level;
  };
  expect(levelOf('AN156', 1)).toBe('poor'); // the North Atlantic in winter
  expect(levelOf('IN25', 7)).toBe('poor'); // the Arabian Sea in the south-west monsoon
  expect(levelOf('IS62', 7)).toBe('poor'); // the Southern Ocean in winter
  expect(levelOf('AN32', 1)).toBe('poor'); // Svalbard in the polar night
  expect(levelOf('AN161', 7)).toBe('fair'); // Greenland in its best month
  expect(levelOf('IN26', 1)).toBe('fair'); // fair winds where ships are attacked
  expect(levelOf('PN16', 3)).toBe('fair'); // gales off the land in the Gulfs of Tehuantepec and Papagayo
  expect(levelOf('AN151', 9)).toBe('poor'); // hurricanes pass Nova Scotia and the Grand Banks
});

test('a passage scores good in its season and poor outside it', () => {
  // Canary Islands to the Lesser Antilles and to Cape Verde, Panama to Galapagos, Saint Helena to Brazil, South Africa to
  // Australia.
  const januaryGood = levelsInMonth(1)(/^(AN121|AN122|PS11|AS13|IS62)$/);
  expect(januaryGood).toEqual(['AN121 good', 'AN122 good', 'AS13 good', 'IS62 good', 'PS11 good']);
  expect(levelsInMonth(1)(/^AN31$/)).toEqual(['AN31 poor']); // Scotland to Norway
});

test('without climate data there is no score', () => {
  const season = { id: 'X1', bestTime: [[1, 12]], tropicalStorms: [], tags: [] };
  const onLand = [{ id: 'X1A', distanceNm: 60, waypoints: [{ lat: 50, lng: 90, name: '' }, { lat: 50, lng: 91, name: '' }] }]; // biome-ignore format: one leg
  expect(computeRouteScore({ ...season, variants: [] }, 1, null, climatology)).toBeNull();
  expect(computeRouteScore({ ...season, variants: onLand }, 1, null, climatology)).toBeNull();
});

test('a faster boat gets a higher score', () => {
  const trades = ROUTES.find(({ id }) => id === 'AN123'); // Cape Verde to the Lesser Antilles
  const [polar] = BUILTIN_POLARS;
  if (!trades || !polar) throw new Error('missing');
  const slow = { ...polar, speeds: polar.speeds.map((row) => row.map((speed) => speed / 3)) };
  const totalOf = (boat: typeof polar) => computeRouteScore(trades, 1, boat, climatology)?.total ?? 0;
  expect(totalOf(polar)).toBeGreaterThan(totalOf(slow));
});

test.each([
  // Gales count 35 %, waves 30 %, calms 10 % and the mean wind 25 %.
  { why: 'fair winds', galesPercent: 0, waveHeight: 0, calmsPercent: 0, windSpeed: 15, score: 100 },
  { why: 'gales', galesPercent: 15, waveHeight: 5, calmsPercent: 0, windSpeed: 30, score: 22.5 }, // 10 + 0.25 × 50
  { why: 'calms', galesPercent: 0, waveHeight: 0, calmsPercent: 31, windSpeed: 4, score: 87.5 }, // 35 + 30 + 5 + 17.5
])('$why give the score $score', ({ score, why: _, ...climate }) => {
  const unscoredFields = { month: 1, windDirection: 0, currentDirection: 0, currentSpeed: 0, windRose: [] };
  expect(pilotConditionsScore({ ...unscoredFields, ...climate })).toBeCloseTo(score, 5);
});
