import { expect, test } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { forecastForTests } from '../../weather/at/forecastForTests';
import { biscayPassage, RUN } from '../passage/biscayForTests';
import { judgedPassage } from '../passage/judgedPassage';
import { judgingForTests } from '../passage/judgingForTests';
import { simulatePassage } from '../passage/simulatePassage';
import { CRUISER } from '../router/passagesForTests';
import { barState } from './barState';
import { judgedDeparture, rejudged } from './judgedDeparture';
import { reasonText } from './reasonText';
import { inWeatherOnBoard } from './weatherOnBoard';

const OFF_OREGON = { lat: 43.36, lng: -125.2 };
const COOS_BAY = { lat: 43.345, lng: -124.322 };
/** Five miles up the river, behind the same bar. */
const BOARDWALK = { lat: 43.3685, lng: -124.2115 };
const OUTSIDE_COOS_BAY = { lat: 43.355, lng: -124.37 };

test.each([
  { sea: '1.9 m', waves: { height: 1.9, direction: 270 }, state: 'quiet' },
  { sea: '2 m', waves: { height: 2, direction: 270 }, state: 'breaking' },
  { sea: '2.5 m from the land', waves: { height: 2.5, direction: 90 }, state: 'quiet' },
  { sea: '3 m from the land, of which a part may be swell', waves: { height: 3, direction: 90 }, state: 'unknown' },
  { sea: '4 m from the land, of which 2.7 m are wind sea', waves: { height: 4, direction: 90, windWaveHeight: 2.7, windWaveDirection: 90 }, state: 'unknown' },
  { sea: '3 m along the coast', waves: { height: 3, direction: 10 }, state: 'breaking' },
  { sea: '3 m from the land over a low swell', waves: { height: 3, direction: 90, windWaveHeight: 2.8, windWaveDirection: 90, swellHeight: 1, swellDirection: 270 }, state: 'quiet' },
  { sea: '3 m from the land over a high swell', waves: { height: 3, direction: 90, windWaveHeight: 2.2, windWaveDirection: 90, swellHeight: 2, swellDirection: 270 }, state: 'breaking' },
  { sea: '1 m that rises to 3 m after the arrival', waves: { height: 1 }, laterM: 3, state: 'breaking' },
  { sea: '1 m in an old forecast', waves: { height: 1 }, ageHours: 48, state: 'unknown' },
  { sea: '3 m in an old forecast', waves: { height: 3 }, ageHours: 48, state: 'breaking' },
  { sea: '1 m two hours before', waves: { height: 1 }, hoursBefore: 2, state: 'quiet' },
  { sea: '1 m two hours before, where the forecast ends', waves: { height: 1 }, hoursBefore: 2, laterM: null, state: 'unknown' },
  { sea: '1 m ten hours before', waves: { height: 1 }, hoursBefore: 10, state: 'unknown' },
  { sea: '3 m ten hours before', waves: { height: 3 }, hoursBefore: 10, state: 'breaking' },
])('with $sea outside, a bar is $state', ({ waves, hoursBefore = 0, ageHours = 1, laterM = 1, state }) => {
  const nowMs = 1000 * HOUR_MS;
  const fetchedAt = nowMs - ageHours * HOUR_MS;
  const later = laterM === null ? null : { value: { height: laterM }, fetchedAt };
  const offBar = { ...OFF_OREGON, mouth: OUTSIDE_COOS_BAY, sea: { value: waves, fetchedAt }, hoursBefore, later };
  expect(barState(offBar, nowMs)).toBe(state);
}); // biome-ignore format: a table

readLand();
const CRESCENT_CITY = { lat: 41.745, lng: -124.185 };
/** The middle of the way from Mooloolaba to Hervey Bay. */
const OVER_WIDE_BAY_BAR = [
  { lat: -25.926, lng: 153.212 },
  { lat: -25.806, lng: 153.084 },
  { lat: -25.8, lng: 153.023 },
  { lat: -25.735, lng: 152.968 },
];
const CAPBRETON = { lat: 43.6555, lng: -1.447 };
const FIGUEIRA = { lat: 40.15, lng: -8.87 };
const BRIDLINGTON = { lat: 54.08, lng: -0.2 };
const EMPURIABRAVA = { lat: 42.2433, lng: 3.1333 };
const PADSTOW = { lat: 50.54, lng: -4.94 };
const TOLD = /^CAUTION Coos Bay breaks in an onshore sea, and 2.9 m are forecast there$/;

test.each([
  { to: 'a harbour behind a bar', way: [OFF_OREGON, COOS_BAY], wavesM: 2.9, says: TOLD },
  { to: 'the same in a low sea', way: [OFF_OREGON, COOS_BAY], wavesM: 1.9, says: 'GO' },
  { to: 'the same in a sea from the land', way: [OFF_OREGON, COOS_BAY], wavesM: 2.5, wavesFromDeg: 90, says: 'GO' },
  { to: 'the same in a sea from the land that can hide a high swell', way: [OFF_OREGON, COOS_BAY], wavesM: 2.9, wavesFromDeg: 90, says: TOLD },
  { to: 'the same, where the forecast knows the quiet water inside', way: [OFF_OREGON, COOS_BAY], wavesM: 2.9, insideM: 0.3, says: TOLD },
  { to: 'a marina up its river', way: [OFF_OREGON, { lat: 43.353, lng: -124.33 }, BOARDWALK], wavesM: 2.9, says: TOLD },
  { to: 'a harbour without a bar', way: [OFF_OREGON, CRESCENT_CITY], wavesM: 2.9, says: 'GO' },
  { to: 'Hervey Bay, over a bar on the way', way: OVER_WIDE_BAY_BAR, wavesM: 2.5, says: /^CAUTION Wide Bay Bar breaks in an onshore sea, and 2.5 m are/ },
  { to: 'the same in a low sea', way: OVER_WIDE_BAY_BAR, wavesM: 0.5, says: 'GO' },
  { to: 'the open sea, from behind a bar', way: [COOS_BAY, OFF_OREGON], wavesM: 2.9, says: TOLD },
  { to: 'the same from up its river', way: [BOARDWALK, { lat: 43.353, lng: -124.33 }, OFF_OREGON], wavesM: 2.9, says: TOLD },
  { to: 'the same from just outside', way: [OUTSIDE_COOS_BAY, OFF_OREGON], wavesM: 2.9, says: 'GO' },
  { to: 'a beach two miles on, with no full hour at open sea', way: [CAPBRETON, { lat: 43.6227, lng: -1.455 }], wavesM: 2.9, says: /^CAUTION Capbreton breaks/ },
  { to: 'a place 600 m off a bar, and back', way: [FIGUEIRA, { lat: 40.1493, lng: -8.8765 }, FIGUEIRA], wavesM: 2.9, says: /^CAUTION Figueira da Foz breaks/ },
  { to: 'a place in the bay outside, and back', way: [BRIDLINGTON, { lat: 54.074, lng: -0.173 }, BRIDLINGTON], wavesM: 2.9, says: /^CAUTION Bridlington breaks/ },
  { to: 'a harbour in the same bay', way: [EMPURIABRAVA, { lat: 42.238, lng: 3.15 }, { lat: 42.252, lng: 3.177 }], wavesM: 2.9, says: /^CAUTION Empuriabrava breaks/ },
  { to: 'a place in the river, and back', way: [PADSTOW, { lat: 50.555, lng: -4.935 }, PADSTOW], wavesM: 2.9, says: 'GO' },
  { to: 'sea again, after a call behind a bar', way: [OFF_OREGON, COOS_BAY, OUTSIDE_COOS_BAY], wavesM: 2.9, says: TOLD },
])('with $wavesM m of sea, a way to $to is told as $says, drawn or computed', (row) => {
  const { way, wavesM, insideM = wavesM, wavesFromDeg, says } = row;
  const [from, to] = [way[0], way.at(-1)] as [typeof OFF_OREGON, typeof OFF_OREGON];
  const weatherOf = (metres: number) => ({
    file: null,
    areas: [],
    points: Array.from({ length: 11 }, (_, i) =>
      forecastForTests(placeOnLeg(from, to, i / 10), RUN, () => ({
        wavesM: i === 10 ? Math.min(metres, insideM) : metres,
        ...(wavesFromDeg && { wavesFromDeg }),
        periodS: 12,
      })),
    ),
  });
  const sail = (metres: number) =>
    simulatePassage(biscayPassage(null, { legs: [way], polar: CRUISER, onHand: weatherOf(metres) }));
  const judging = judgingForTests(RUN);
  const drawn = judgedPassage(sail(wavesM), judging);
  // Computed in a low sea, then read again in the newest forecast.
  const earlier = judgedDeparture(sail(1).outcome, RUN, judging);
  const route = earlier.route && inWeatherOnBoard(earlier.route, weatherOf(wavesM), judging.never);
  const computed = rejudged({ ...earlier, route }, judging);
  const told = [drawn, computed].map((judged) => `${judged.verdict} ${reasonText(judged, textsIn('en'))}`);
  for (const text of told) expect(text).toMatch(says);
}); // biome-ignore format: a table
