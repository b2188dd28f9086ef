/*
 * Checks that weather which worsens after a passage was computed reaches its verdict and its
 * ensemble. One passage is simulated in fair weather, and each test then holds it against a
 * forecast fetched ten hours later whose weather differs only around the middle of the way.
 */
import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import type { EnsembleBundle } from '../ensemble/ensembleBundle';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../passage/biscayForTests';
import { judgingForTests } from '../passage/judgingForTests';
import { simulatePassage } from '../passage/simulatePassage';
import { judgedDeparture, rejudged } from './judgedDeparture';
import { reasonText } from './reasonText';
import { ensembleOnBoard, inWeatherOnBoard } from './weatherOnBoard';

const DEPARTURE = RUN + 24 * HOUR_MS;

/** Forecasts along the way from Ushant to Corunna, with this weather half-way and fair weather elsewhere. */
const forecastOf = (halfWay: HourForTest, fetchedAt = RUN) => ({
  file: null,
  areas: [],
  points: Array.from({ length: 21 }, (_, i) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 20), RUN, () => (Math.abs(i - 10) < 2 ? halfWay : {}), {
      fetchedAt,
    }),
  ),
  warningsAtMs: fetchedAt,
});

/**
 * Has no `isUnsure`, so the second judgement in the first test can't owe its result to that flag.
 */
const judging = judgingForTests(RUN);
/**
 * Both tests share this outcome, so they must copy it instead of changing it.
 */
const { outcome } = simulatePassage(biscayPassage(null, { departureMs: DEPARTURE, onHand: forecastOf({}) }));

test('a gale in a newer forecast also turns a CAUTION into a WAIT', () => {
  const unsure = judgedDeparture(outcome, DEPARTURE, { ...judging, isUnsure: true });
  expect(unsure.verdict).toBe('CAUTION');
  const newer = forecastOf({ windKn: 50, gustKn: 66, wavesM: 6.6 }, RUN + 10 * HOUR_MS);
  // The route is reread before it is judged, because `rejudged` gets the newer weather only
  // through the route.
  const now = rejudged({ ...unsure, route: unsure.route && inWeatherOnBoard(unsure.route, newer) }, judging);
  expect(now.verdict).toBe('WAIT');
  expect(reasonText(now, textsIn('en'))).toContain('50 kts of wind, gusts of 66 kts, 6.6 m of sea');
});

// The pressure case sets no wind or waves, so it covers the path through new dangers rather than
// the one through higher figures.
test.each([
  { confidence: 'high', weather: 'the same weather', halfWay: {}, stays: true },
  { confidence: 'high', weather: 'a gale', halfWay: { windKn: 44 }, stays: false },
  { confidence: 'high', weather: 'a falling pressure', halfWay: { hPa: 990 }, stays: false },
  { confidence: 'low', weather: 'a gale', halfWay: { windKn: 44 }, stays: true },
])(
  '$confidence confidence stays with $weather in a newer forecast: $stays',
  ({ confidence, halfWay, stays }) => {
    // The cast is enough because `ensembleOnBoard` reads nothing but `spread.confidence` of a
    // bundle.
    const ensemble = { spread: { confidence } } as EnsembleBundle;
    const newer = forecastOf(halfWay, RUN + 10 * HOUR_MS);
    expect(ensembleOnBoard(ensemble, outcome.optimizedRoute, newer)).toBe(stays ? ensemble : undefined);
  },
);
