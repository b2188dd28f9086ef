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

test.each([
  { heightM: 1.9, hoursBefore: 0, ageHours: 1, state: 'quiet' },
  { heightM: 2, hoursBefore: 0, ageHours: 1, state: 'breaking' },
  { heightM: 1, hoursBefore: 0, ageHours: 48, state: 'unknown' },
  { heightM: 3, hoursBefore: 0, ageHours: 48, state: 'breaking' },
  { heightM: 1, hoursBefore: 2, ageHours: 1, state: 'quiet' },
  { heightM: 1, hoursBefore: 2, ageHours: 1, state: 'unknown', coversArrival: false },
  { heightM: 1, hoursBefore: 10, ageHours: 1, state: 'unknown' },
  { heightM: 3, hoursBefore: 10, ageHours: 1, state: 'breaking' },
])(
  'with a sea of $heightM m $hoursBefore h before the arrival, in a forecast $ageHours h old, a bar is $state',
  ({ heightM, hoursBefore, ageHours, state, coversArrival = true }) => {
    const nowMs = 1000 * HOUR_MS;
    const value = { height: heightM, direction: 270 };
    const sea = { value, source: 'forecast' as const, fetchedAt: nowMs - ageHours * HOUR_MS };
    expect(barState({ hours: [], lastSea: { sea, hoursBefore, coversArrival } }, nowMs)).toBe(state);
  },
);

readLand();
const OFF_OREGON = { lat: 43.36, lng: -125.2 };
const COOS_BAY = { lat: 43.345, lng: -124.322 };
/** Five miles up the river, behind the same bar. */
const BOARDWALK = { lat: 43.3685, lng: -124.2115 };
const OUTSIDE_COOS_BAY = { lat: 43.355, lng: -124.37 };
const CRESCENT_CITY = { lat: 41.745, lng: -124.185 };
/** The middle of the way from Mooloolaba to Hervey Bay. */
const OVER_WIDE_BAY_BAR = [
  { lat: -25.926, lng: 153.212 },
  { lat: -25.806, lng: 153.084 },
  { lat: -25.8, lng: 153.023 },
  { lat: -25.735, lng: 152.968 },
];
const TOLD = /^CAUTION Coos Bay breaks in an onshore sea, and 2.9 m are forecast there$/;

test.each([
  { to: 'a harbour behind a bar', way: [OFF_OREGON, COOS_BAY], wavesM: 2.9, says: TOLD },
  { to: 'the same in a low sea', way: [OFF_OREGON, COOS_BAY], wavesM: 1.9, says: 'GO' },
  { to: 'a marina up its river', way: [OFF_OREGON, { lat: 43.353, lng: -124.33 }, BOARDWALK], wavesM: 2.9, says: TOLD },
  { to: 'a harbour without a bar', way: [OFF_OREGON, CRESCENT_CITY], wavesM: 2.9, says: 'GO' },
  { to: 'Hervey Bay, over a bar on the way', way: OVER_WIDE_BAY_BAR, wavesM: 2.5, says: /^CAUTION Wide Bay Bar breaks in an onshore sea, and 2.5 m are/ },
  { to: 'the same in a low sea', way: OVER_WIDE_BAY_BAR, wavesM: 0.5, says: 'GO' },
  { to: 'the open sea, from behind a bar', way: [COOS_BAY, OFF_OREGON], wavesM: 2.9, says: TOLD },
  { to: 'the same from up its river', way: [BOARDWALK, { lat: 43.353, lng: -124.33 }, OFF_OREGON], wavesM: 2.9, says: TOLD },
  { to: 'the same from just outside', way: [OUTSIDE_COOS_BAY, OFF_OREGON], wavesM: 2.9, says: 'GO' },
  { to: 'sea again, after a call behind a bar', way: [OFF_OREGON, COOS_BAY, OUTSIDE_COOS_BAY], wavesM: 2.9, says: TOLD },
])('with $wavesM m of sea, a way to $to is told as $says, drawn or computed', ({ way, wavesM, says }) => {
  const [from, to] = [way[0], way.at(-1)] as [typeof OFF_OREGON, typeof OFF_OREGON];
  const weatherOf = (metres: number) => ({
    file: null,
    areas: [],
    points: Array.from({ length: 11 }, (_, i) =>
      forecastForTests(placeOnLeg(from, to, i / 10), RUN, () => ({ wavesM: metres, periodS: 12 })),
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
