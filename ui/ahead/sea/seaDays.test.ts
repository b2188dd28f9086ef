import { expect, test } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { biscayFile, biscayPassage, calm, storm } from '../../routing/passage/biscayForTests';
import { simulatePassage } from '../../routing/passage/simulatePassage';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests } from '../../weather/at/forecastForTests';
import { hourlyWeather, type LoadedWeather } from '../../weather/at/weatherAt';
import { seaDays } from './seaDays';
import { roughestOnTheWay, summarizeMarineTrend } from './seaStateAnalysis';

const NOW = Date.UTC(2026, 11, 21);
const OFF_USHANT = { lat: 48, lng: -6 };

/** Seven days at a place off Ushant, with a wave height for each hour. */
function daysOf(wavesAt: (hour: number) => number | null, fetchedAt = NOW) {
  const point = forecastForTests(OFF_USHANT, NOW, (hour) => ({ wavesM: wavesAt(hour) }), { fetchedAt });
  const onHand: LoadedWeather = { file: null, areas: [], points: [point] };
  return seaDays(hourlyWeather(onHand, OFF_USHANT, NOW, (7 * DAY_MS) / HOUR_MS), NOW);
}
const summaryOf = (...args: Parameters<typeof daysOf>) =>
  summarizeMarineTrend(daysOf(...args), WEATHER_THRESHOLDS, 'en', true);

test('a day is as rough as its roughest hour', () => {
  const [first, second] = daysOf((hour) => (hour === 18 ? 5 : 1));
  expect(first).toMatchObject({
    date: '2026-12-21',
    sea: { value: { height: 5 } },
    comfort: 20,
    isSure: true,
  });
  expect(second).toMatchObject({ sea: { value: { height: 1 } }, comfort: 90 });
});

test('a day whose waves are known for some hours only has no comfort score, and is never the best day', () => {
  const [first, second, third] = daysOf((hour) => (hour > 40 ? null : hour < 24 ? 2 : 0.2));
  expect(first).toMatchObject({ comfort: 80, knownHours: 24 });
  expect(second).toMatchObject({ comfort: null, knownHours: 17, isSure: false });
  expect(third).toMatchObject({ sea: null, comfort: null, isSure: false });
  const { bestDay, summary } = summaryOf((hour) => (hour > 40 ? null : hour < 24 ? 2 : 0.2));
  expect(bestDay?.date).toBe('2026-12-21');
  expect(summary).toBe('Mon 21 Dec: comfort 80/100 — Excellent. Sea data are incomplete for 6 days.');
});

test('the summary names the trend, the best day and the risks, and says “No major risks” only with a fresh forecast', () => {
  expect(summaryOf((hour) => (hour < 72 ? 4.2037 : 1))).toMatchObject({
    trend: 'improving',
    risks: [
      'Mon 21 Dec: Very rough sea 4.2m',
      'Tue 22 Dec: Very rough sea 4.2m',
      'Wed 23 Dec: Very rough sea 4.2m',
    ],
    summary:
      'Trend improving over 7 days. Best day: Thu 24 Dec (comfort 90/100 — Excellent). 3 risks identified.',
  });
  expect(summaryOf(() => null).summary).toBe('No marine data available.');
  expect(summaryOf(() => 1).summary).toContain('No major risks.');
  expect(summaryOf(() => 1, NOW - 2 * DAY_MS).summary).not.toContain('No major risks.');
});

test('a day with a gale of which the forecast of the waves doesn’t know isn’t comfortable', () => {
  const point = forecastForTests(OFF_USHANT, NOW, (hour) => ({ windKn: hour === 30 ? 45 : 12, wavesM: 1 }));
  const onHand: LoadedWeather = { file: null, areas: [], points: [point] };
  const days = seaDays(hourlyWeather(onHand, OFF_USHANT, NOW, (2 * DAY_MS) / HOUR_MS), NOW);
  expect(days.map(({ comfort }) => comfort)).toEqual([90, 0]);
  const { risks, summary } = summarizeMarineTrend(days, WEATHER_THRESHOLDS, 'en', true);
  expect(risks).toEqual(['Tue 22 Dec: 45 kts of wind: the sea can be higher than forecast']);
  expect(summary).toContain('Best day: Mon 21 Dec');
});

test('the calmest day isn’t the best one with a cyclone near the place, and “No major risks” isn’t said', () => {
  const days = daysOf((hour) => (hour < 24 ? 0.2 : 1.5));
  const risk = { reason: 'cyclone', name: 'ANA', nm: 90 } as const;
  const ana = [{ day: '2026-12-21', risk }];
  const { bestDay, risks, summary } = summarizeMarineTrend(days, WEATHER_THRESHOLDS, 'en', true, ana);
  expect(bestDay?.date).toBe('2026-12-22');
  expect(risks).toEqual(['Mon 21 Dec: Cyclone ANA is forecast 90 NM away']);
  expect(summary).not.toContain('No major risks.');
});

test('a calm sea at the waypoint isn’t “No major risks” with a rough one between two waypoints', () => {
  const passage = simulatePassage(biscayPassage(biscayFile(storm, 96)));
  const roughest = roughestOnTheWay(passage, WEATHER_THRESHOLDS);
  expect(roughest).toMatchObject({ severity: 'danger', lat: expect.closeTo(46, 0) });
  expect(
    roughestOnTheWay(simulatePassage(biscayPassage(biscayFile(calm, 96))), WEATHER_THRESHOLDS),
  ).toBeNull();
  const { summary } = summarizeMarineTrend(
    daysOf(() => 1),
    WEATHER_THRESHOLDS,
    'en',
    !roughest,
  );
  expect(summary).not.toContain('No major risks.');
});
