import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../passage/biscayForTests';
import { judgingForTests } from '../passage/judgingForTests';
import { simulatePassage } from '../passage/simulatePassage';
import { judgedDeparture, rejudged } from './judgedDeparture';
import { reasonText } from './reasonText';
import { inWeatherOnBoard, lacksNewerWeather } from './weatherOnBoard';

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

const judging = judgingForTests(RUN);
const { outcome } = simulatePassage(biscayPassage(null, { departureMs: DEPARTURE, onHand: forecastOf({}) }));
const go = judgedDeparture(outcome, DEPARTURE, judging);

test.each([
  { newer: 'as fair as before', halfWay: {}, verdict: 'GO', told: '' },
  {
    newer: 'a gale',
    halfWay: { windKn: 50, gustKn: 66, wavesM: 6.6 },
    verdict: 'WAIT',
    told: '50 kts of wind',
  },
  {
    newer: 'a breaking sea',
    halfWay: { wavesM: 2.4, periodS: 4.5 },
    verdict: 'CAUTION',
    told: 'Breaking sea',
  },
])('a GO of the morning is $verdict once the weather on board is $newer', ({ halfWay, verdict, told }) => {
  expect(go.verdict).toBe('GO');
  const newer = forecastOf(halfWay, RUN + 10 * HOUR_MS);
  const now = rejudged({ ...go, route: go.route && inWeatherOnBoard(go.route, newer) }, judging);
  expect(now.verdict).toBe(verdict);
  expect(reasonText(now, textsIn('en'))).toContain(told);
});

test('stored departures, whose ways are lost, are outdated by any newer forecast', () => {
  const entries = [{ ...go, route: go.route && { ...go.route, points: [], track: undefined } }];
  const plan = { entries, stops: [USHANT, CORUNNA], computedAt: RUN };
  expect(lacksNewerWeather(plan, forecastOf({}))).toBe(false);
  expect(lacksNewerWeather(plan, forecastOf({}, RUN + 10 * HOUR_MS))).toBe(true);
  expect(lacksNewerWeather({ ...plan, entries: [go] }, forecastOf({}, RUN + 10 * HOUR_MS))).toBe(false);
});
