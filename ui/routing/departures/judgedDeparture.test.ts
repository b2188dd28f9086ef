import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import type { IsochroneResult, RoutedRoute } from '../isochroneResult';
import { judgingForTests } from '../passage/judgingForTests';
import { departureVerdict } from '../verdicts';
import { confidenceIn, type DepartureWithEnsemble, withEnsembleOfRun } from './departureConfidence';
import { departureScore } from './departureScore';
import { arrivalOf, formatUtcSlotLabel } from './departureTimes';
import { judgedDeparture, rejudged, shownSafety } from './judgedDeparture';
import { adviceOn, rankedDepartures } from './rankedDepartures';
import { reasonText } from './reasonText';

const START = Date.UTC(2025, 0, 5, 6, 40);
const place = { lat: 0, lng: 0 };
const route = {
  points: [place, place],
  totalTimeHours: 40,
  safetyScore: 90,
  comfortScore: 80,
  maxWind: 18,
  maxWave: 1.5,
} as unknown as RoutedRoute;
const judging = judgingForTests(START, { objective: 'fastest' });
const judged = (change: Partial<RoutedRoute>, outcome = {}) =>
  judgedDeparture({ optimizedRoute: { ...route, ...change }, ...outcome }, START, judging);

test.each([
  ['fastest', 82], // 0.7 × 80 points for the time, 0.2 × 90 for safety, 0.1 × 80 for comfort
  ['safest', 85],
  ['comfortable', 83],
  ['leastFuel', 83],
] as const)('for the objective %s, a passage of 40 h has a score of %i', (objective, score) => {
  expect(departureScore(route, objective)).toBeCloseTo(score);
});

test.each([
  [65, 25, 2.5, false, 'GO'],
  [65, 31, 2, false, 'CAUTION'],
  [29, 10, 1, false, 'WAIT'],
  [35, 45, 5, true, 'CAUTION'], // climate data have more lenient limits
  [45, 39, 5.9, true, 'GO'],
])(
  'the verdict for a safety score of %i, %i kn of wind and waves of %f m (climate data: %s) is %s',
  (safety, wind, wave, climate, verdict) => {
    expect(departureVerdict(safety, wind, wave, climate)).toBe(verdict);
  },
);

test('unknown weather, or weather beyond the sailor’s limits, is never GO', () => {
  expect(judged({})).toMatchObject({ verdict: 'GO', score: 82 });
  expect(judged({ maxWind: 30 })).toMatchObject({ verdict: 'CAUTION', reason: 'rough' });
  expect(judged({ maxGust: 44 })).toMatchObject({ verdict: 'CAUTION', reason: 'rough' });
  expect(judged({ lowestPressure: 985 })).toMatchObject({ verdict: 'CAUTION', reason: 'deepLow' });
  expect(judged({ lowestPressure: 1004 })).toMatchObject({ verdict: 'GO' });
  expect(judged({ seaUnknownHours: 2 })).toMatchObject({ verdict: 'CAUTION', reason: 'seaUnknown' });
  expect(judged({ roughAfterHours: 1 })).toMatchObject({ verdict: 'CAUTION', reason: 'roughAfter' });
  expect(judged({ gustUnknownHours: 40 })).toMatchObject({ verdict: 'CAUTION', reason: 'gustUnknown' });
  const outcome = { optimizedRoute: route };
  expect(judgedDeparture(outcome, START, { ...judging, isClimate: true })).toMatchObject({
    verdict: 'CAUTION',
    reason: 'climateOnly',
  });
  expect(judged({ weatherMadeAtMs: judging.nowMs - 25 * HOUR_MS })).toMatchObject({
    verdict: 'CAUTION',
    reason: 'oldWeather',
  });
  expect(judged({ windUnknownHours: 2 })).toMatchObject({ verdict: 'WAIT', score: 0 });
  expect(judged({}, { isPartialRoute: true })).toMatchObject({ verdict: 'WAIT', score: 0 });
  const notAnHour = { isPartialRoute: true, lacksWind: true };
  expect(judged({ totalTimeHours: 0 }, notAnHour)).toMatchObject({ verdict: 'WAIT', reason: 'windUnknown' });
  expect(judgedDeparture(null, START, judging)).toMatchObject({ verdict: 'WAIT', reason: 'noWeather' });
});

test.each([
  { maxGust: 29, atMost: 90 },
  { maxGust: 42, atMost: 59 }, // a CAUTION
  { maxGust: 48, atMost: 29 }, // above the "Never" limit
])('with gusts of $maxGust kn a safety of at most $atMost is shown', ({ maxGust, atMost }) => {
  expect(shownSafety({ ...route, maxGust }, judging)).toBe(atMost);
});

test('a GO tells that the weather reaches the warning limits, also if these were lowered later', () => {
  const t = textsIn('en');
  const { waveHeightWarn } = WEATHER_THRESHOLDS;
  const rough = judged({ maxWave: waveHeightWarn });
  expect(rough.verdict).toBe('GO');
  expect(reasonText(rough, t)).toMatch(/reaches your warning limits/);
  const calm = judged({ maxWave: waveHeightWarn - 0.1 });
  expect(reasonText(calm, t)).toBe('');
  const limits = { ...WEATHER_THRESHOLDS, waveHeightWarn: 1 };
  expect(reasonText(rejudged(calm, { ...judging, limits }), t)).toMatch(/reaches your warning limits/);
});

test('a GO becomes CAUTION if its forecast is old or unsure, the limits are lower, or the boat has to wait', () => {
  const go = judged({});
  const again = (ageHours: number, windSpeedDanger: number) => {
    const weatherMadeAtMs = judging.nowMs - ageHours * HOUR_MS;
    const limits = { ...WEATHER_THRESHOLDS, windSpeedDanger };
    return rejudged({ ...go, route: { ...route, weatherMadeAtMs } }, { ...judging, limits });
  };
  expect(again(20, 30).verdict).toBe('GO');
  expect(again(25, 30)).toMatchObject({ verdict: 'CAUTION', reason: 'oldWeather' });
  expect(again(20, 18)).toMatchObject({ verdict: 'CAUTION', reason: 'rough' });
  const waits = {
    ...go,
    route: { ...route, track: [0, 1].map((time) => ({ ...place, time: time * HOUR_MS })) },
  };
  expect(rejudged(waits as unknown as typeof go, judging)).toMatchObject({
    verdict: 'CAUTION',
    reason: 'waits',
  });
  // The boat arrives in no member of the ensemble.
  expect(rejudged({ ...go, ensemble: null }, judging)).toMatchObject({ reason: 'unsure' });
});

test('the confidence of an ensemble is given to its own departure; if it is low, to all others too', () => {
  const confidences = (confidence: string | null) =>
    withEnsembleOfRun(
      {
        config: { departureTime: new Date(START) },
        windowsParetoIndex: 1,
        ...(confidence ? { ensemble: { paretoIndex: 1, spread: { confidence } } } : { unsureParetoIndex: 1 }),
      } as unknown as IsochroneResult,
      [-24, 0, 6, 12].map(
        (hours) => ({ departureTime: new Date(START + hours * HOUR_MS) }) as DepartureWithEnsemble,
      ),
    ).map(confidenceIn);
  expect(confidences('high')).toEqual([undefined, 'high', undefined, undefined]);
  expect(confidences('low')).toEqual(['low', 'low', 'low', 'low']);
  expect(confidences(null)).toEqual(['low', 'low', 'low', 'low']); // an ensemble of low confidence was deleted
});

test('a departure into a tidal race is no GO, and ranks behind one in slack water', () => {
  const inRace = judged({ dangers: { race: { rate: 7.8, wave: 2.9 } }, totalTimeHours: 5 });
  expect(inRace).toMatchObject({ verdict: 'CAUTION', reason: 'race' });
  expect(reasonText(inRace, textsIn('en'))).toBe('Tidal race: 7.8 kts of stream in a sea of 2.9 m');
  const slack = judged({ totalTimeHours: 8 });
  expect(rankedDepartures([inRace, slack])[0]).toMatchObject({ verdict: 'GO' });
});

test('a gale is told first, whatever else speaks against the departure', () => {
  const gale = { maxWind: 55, maxGust: 70, maxWave: 6.6, dangers: { pressureFall: { fall: 16, hours: 6 } } };
  const half = { isPartialRoute: true, weatherTruncated: true, partialShortfallNm: 100 };
  expect(reasonText(judged({ ...gale, totalDistanceNm: 100 }, half), textsIn('en'))).toBe(
    '55 kts of wind, gusts of 70 kts, 6.6 m of sea on the way · The pressure falls by 16 hPa in 6 hours · ' +
      'The forecast ends before the arrival: judged by the first 50 % of the way only',
  );
  for (const outcome of [{ isPartialRoute: true }, {}])
    expect(reasonText(judged({ ...gale, windUnknownHours: 3 }, outcome), textsIn('fr'))).toMatch(
      /^55 kts de vent, rafales de 70 kts, 6,6 m de mer en route · /,
    );
});

test('while every passage known to its end is a WAIT, none whose forecast ends earlier is recommended', () => {
  const short = { isPartialRoute: true, weatherTruncated: true, partialShortfallNm: 500 };
  const cutOff = judged({ totalDistanceNm: 500 }, short);
  const gale = judged({ maxWind: 50 });
  const barred = judged({ maxWind: 50 }, { isPartialRoute: true });
  expect(adviceOn([cutOff, gale], 0).best).toBeUndefined();
  expect(adviceOn([cutOff, barred], 0).best).toBe(cutOff); // that gale says nothing of a departure days later
  expect(adviceOn([cutOff, judged({ maxWind: 32 })], 0).best).toBeUndefined(); // all known ones are rough
  expect(adviceOn([judged({}), cutOff, gale], 0).best).toMatchObject({ verdict: 'GO' });
});

test('a departure through the cone of a cyclone is never the best, not even as the only one', () => {
  const inCone = { ...judged({}), verdict: 'CAUTION', cyclone: { reason: 'cyclone', name: 'ANA' } } as const;
  expect(adviceOn([inCone], 0).best).toBeUndefined();
  const season = { ...inCone, cyclone: { reason: 'noAdvisories' } } as const;
  expect(adviceOn([inCone, season], 0).best).toBe(season);
});

test.each([
  { why: 'wind', change: { maxWind: 32 } },
  { why: 'a race', change: { dangers: { race: { rate: 5, wave: 2.2 } } } },
  { why: 'a gale after the arrival', change: { roughAfterHours: 3 } },
])(
  'a CAUTION for $why is never the best departure, but can be the mildest; one for unknown gusts can',
  ({ change }) => {
    const dangerous = judged({ ...change, totalTimeHours: 20 });
    const gale = judged({ maxWind: 50 });
    expect(adviceOn(rankedDepartures([gale, dangerous]), 0)).toMatchObject({
      mildest: { route: dangerous.route },
    });
    expect(adviceOn(rankedDepartures([gale]), 0)).toEqual({});
    const unknown = judged({ gustUnknownHours: 9 });
    expect(adviceOn(rankedDepartures([dangerous, gale, unknown]), 0)).toMatchObject({
      best: { rank: 1, route: unknown.route },
    });
  },
);

test('the score of a departure is made with the safety that is shown', () => {
  const inRace = judged({ dangers: { race: { rate: 5, wave: 2.2 } } });
  expect(inRace.score).toBeCloseTo(departureScore({ ...route, safetyScore: 59 }, 'fastest'));
});

test('a cyclone that is forecast on the way after the run makes its departures a WAIT', () => {
  const points = [0, 40].map((hour) => ({ lat: 0, lng: hour / 10 - 2, time: START + hour * HOUR_MS }));
  const positions = [0, 48].map((hour) => ({ lat: 2, lng: 0, timeMs: START + hour * HOUR_MS }));
  const { run } = judging.cyclones;
  const cyclones = { ...judging.cyclones, run: { ...run, cyclones: [{ name: 'ANA', positions }] } };
  const later = { ...judging, cyclones: cyclones as unknown as typeof judging.cyclones };
  for (const maxWind of [18, 31]) {
    const window = rejudged(
      { ...judged({ points, maxWind } as Partial<RoutedRoute>), ensemble: null },
      later,
    );
    expect(window).toMatchObject({ verdict: 'WAIT', reason: 'cyclone' });
    expect(reasonText(window, textsIn('fr'))).toBe(
      'Le cyclone ANA est prévu à 120 NM du bateau, lun. 6 janv. 03:00 UTC',
    );
  }
});

test('of departures that are equally good, the soonest is the best', () => {
  const day = (days: number, totalTimeHours: number) => ({
    ...judged({ totalTimeHours }),
    departureTime: new Date(START + 24 * days * HOUR_MS),
  });
  const daysOf = (windows: ReturnType<typeof day>[]) =>
    rankedDepartures(windows).map(({ departureTime }) => (departureTime.getTime() - START) / HOUR_MS / 24);
  expect(daysOf([day(4, 40), day(0, 42), day(2, 41)])).toEqual([0, 4, 2]); // 0.7 points apart
  expect(daysOf([day(4, 40), day(0, 50)])).toEqual([4, 0]);
});

test('a fast passage through a gale ranks behind a slow one that can be sailed', () => {
  const gale = judged({ totalTimeHours: 10, maxWind: 45 });
  const slow = judged({ totalTimeHours: 90 });
  expect(gale.score).toBeGreaterThan(slow.score);
  expect(rankedDepartures([gale, slow]).map(({ verdict, rank }) => [verdict, rank])).toEqual([
    ['GO', 1],
    ['WAIT', 2],
  ]);
});

test('the reasons of a departure include bad weather after its arrival, which lowers its rank', () => {
  const caught = judged({ maxWind: 31, roughAfterHours: 3 });
  expect(reasonText(caught, textsIn('en'))).toBe(
    '31 kts of wind, 1.5 m of sea on the way · Bad weather soon after the arrival',
  );
  const rough = judged({ maxWind: 31, totalTimeHours: 90 });
  expect(rankedDepartures([caught, rough])[0]).toMatchObject({ route: rough.route });
});

test('unknown waves score like flat water, but a departure with them ranks behind one with known waves', () => {
  const unknown = judged({ seaUnknownHours: 9, safetyScore: 100 });
  const withKnownSea = judged({});
  expect(unknown.score).toBeGreaterThan(withKnownSea.score);
  expect(rankedDepartures([unknown, withKnownSea])[0]).toMatchObject({ verdict: 'GO' });
});

test('if the forecast ends before the arrival, the part within it is judged, never as GO, and a later start ranks lower', () => {
  const partOfWay = (sailedNm: number, change: Partial<RoutedRoute> = {}) =>
    judged(
      { totalDistanceNm: sailedNm, totalTimeHours: sailedNm / 5, ...change },
      { isPartialRoute: true, weatherTruncated: true, partialShortfallNm: 1000 - sailedNm },
    );
  const now = partOfWay(600);
  const later = partOfWay(450);
  const gale = partOfWay(600, { maxWind: 45 });
  expect(now).toMatchObject({ verdict: 'CAUTION', reason: 'weatherEnds', coveredShare: 0.6 });
  expect(arrivalOf(now)).toBeNull();
  expect(gale).toMatchObject({ verdict: 'WAIT', reason: 'rough' });
  const arrives = judged({ totalTimeHours: 190, safetyScore: 61 });
  expect(
    rankedDepartures([gale, later, now, arrives]).map(({ coveredShare, verdict }) => [coveredShare, verdict]),
  ).toEqual([
    [undefined, 'GO'],
    [0.6, 'CAUTION'],
    [0.45, 'CAUTION'],
    [0.6, 'WAIT'],
  ]);
  expect(judged({}, { isPartialRoute: true, weatherTruncated: true, isBarred: true })).toMatchObject({
    verdict: 'WAIT',
  });
});

test('a departure is named by its time in UTC', () => {
  expect(formatUtcSlotLabel(new Date(START))).toBe('Sun 5 Jan 06:40 UTC');
});
