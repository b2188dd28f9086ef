import { expect, test } from 'vitest';
import { haversineNm } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { remainingPassage } from '../../routing/passage/activePassageInput';
import {
  biscayFile,
  biscayPassage,
  CORUNNA,
  calm,
  RUN,
  storm,
  USHANT,
} from '../../routing/passage/biscayForTests';
import { noCyclones } from '../../routing/passage/judgingForTests';
import { type PassageInput, simulatePassage } from '../../routing/passage/simulatePassage';
import { wayAhead } from '../../routing/passage/wayAhead';
import { forecastsAlong } from '../../weather/at/forecastForTests';
import { type LoadedWeather, loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { checkRouteDanger, galesToMeet, weatherToMeet } from './routeDanger';

/** Returns the weather of an hour, counted from the start of the forecast. */
type HourAt = Parameters<typeof forecastsAlong>[2];

/** Forecasts from Ushant to A Coruña. */
const forecasts = (fetchedAt: number, hourAt?: HourAt) =>
  forecastsAlong([USHANT, CORUNNA], Math.floor(fetchedAt / DAY_MS) * DAY_MS, hourAt, { fetchedAt });

function checkInput(onHand: Partial<LoadedWeather>, nowMs = RUN, change: Partial<PassageInput> = {}) {
  const passageInput = biscayPassage(null, { departureMs: nowMs, ...change });
  const weather = loadedWeatherForWarnings({ ...passageInput.onHand, ...onHand }, nowMs);
  const passage = simulatePassage({ ...passageInput, onHand: weather });
  const waypoints = [{ ...USHANT, name: 'Ushant' }, CORUNNA];
  return {
    passage,
    waypoints,
    onHand: weather,
    limits: passageInput.limits,
    cyclones: noCyclones(nowMs),
    nowMs,
  };
}

test('a storm between two waypoints causes one alert a day, preferably for the place and hour where the boat meets it', async () => {
  const input = checkInput({ file: biscayFile(storm, 96) });
  const { alerts, legDays } = await checkRouteDanger(input);
  // The file lacks gusts, which are optional, and pressure, without which no day is fully known.
  expect(legDays[0]).toMatchObject({ day: '2026-06-01', onLeg: { gustKn: null }, isKnown: false });
  expect(legDays[1]?.met?.windKn).toBeGreaterThan(45);
  expect(legDays[3]?.onLeg.windKn).toBeGreaterThan(35);
  expect(legDays[3]?.met).toBeNull();
  const worst = input.passage.legs[0]?.worst;
  expect(alerts[0]).toMatchObject({
    isMetByBoat: true,
    severity: 'danger',
    waypointName: 'Ushant → WPT 2',
    lat: worst?.lat,
    lng: worst?.lng,
    timeMs: worst?.timeMs,
  });
  // The boat is in the storm before and after a midnight, so on two days. On the other three it blows where she isn't.
  expect(alerts.map(({ isMetByBoat }) => isMetByBoat)).toEqual([true, true, false, false, false]);
  expect(new Set(alerts.map(({ day }) => day)).size).toBe(alerts.length);
  expect(weatherToMeet(input).alerts).toEqual(alerts.slice(0, 2));
});

test.each([
  { boat: 'in harbour', part: 0, isMet: true },
  { boat: 'before the storm', part: 0.3, isMet: true },
  { boat: 'behind the storm', part: 0.8, isMet: false },
  { boat: '50 miles beside her route', part: 0.3, offDeg: 1.2, isMet: true },
  { boat: '100 miles beside her route', part: 0.3, offDeg: 2.4, isMet: true },
  { boat: '200 miles beside her route', part: 0.3, offDeg: 4.8, isMet: true },
  { boat: 'without a fix for an hour', part: 0.3, fixHours: 1, isMet: true },
  { boat: 'without a fix for 4 hours', part: 0.3, fixHours: 4, isMet: true },
  { boat: 'without a fix for 30 hours', part: 0.01, fixHours: 30, isMet: false }, // by now she has passed it
])(
  'a boat $boat finds the storm on the rest of her passage: $isMet',
  ({ part, offDeg = 0, fixHours = 0, isMet }) => {
    const planned = biscayPassage(biscayFile(storm, 96), { departureMs: RUN + DAY_MS });
    const place = {
      lat: USHANT.lat + part * (CORUNNA.lat - USHANT.lat),
      lng: USHANT.lng + part * (CORUNNA.lng - USHANT.lng) - offDeg,
      course: null,
      hoursSince: fixHours,
    };
    const ahead = part > 0 ? wayAhead(planned.legs, { next: 1, hasArrived: false }, place, 6) : null;
    const passage = simulatePassage(remainingPassage(planned, ahead, RUN));
    // Under way the passage begins at the next full ten minutes.
    expect(passage.departureMs).toBe(ahead ? RUN + HOUR_MS / 6 : RUN + DAY_MS);
    const { alerts } = weatherToMeet({ ...checkInput({ file: biscayFile(storm, 96) }), passage });
    expect(alerts.length > 0).toBe(isMet);
  },
);

test('with a forecast file four days old no day counts as known, and newer forecasts replace the file', async () => {
  const nowMs = RUN + 4 * DAY_MS;
  const file = biscayFile(calm, 240);
  const old = await checkRouteDanger(checkInput({ file }, nowMs));
  expect(old).toMatchObject({ alerts: [], knownUntilMs: null, knownDays: [] });
  expect(old.unknown[0]).toMatchObject({ waypointIndex: 0, missingParts: ['wind', 'sea', 'pressure'] });
  const gale = forecasts(nowMs, (hour) => (hour === 30 ? { windKn: 40 } : {}));
  const { alerts } = await checkRouteDanger(checkInput({ file, points: gale }, nowMs));
  expect(alerts).toMatchObject([{ isMetByBoat: true, severity: 'danger', timeMs: nowMs + 30 * HOUR_MS }]);
});

test.each([
  { why: 'only the forecast has', gustKn: 55, dangers: 1 },
  { why: 'no source has', gustKn: null, dangers: 0 },
])('a calm file without gusts doesn’t make a day clear whose gusts $why', async ({ gustKn, dangers }) => {
  const points = forecasts(RUN, (hour) => (hour === 30 ? { gustKn } : {}));
  const { alerts, lacksGusts, unknown } = await checkRouteDanger(
    checkInput({ file: biscayFile(calm, 168), points }),
  );
  expect(alerts.filter(({ severity }) => severity === 'danger')).toHaveLength(dangers);
  expect({ lacksGusts, unknown }).toEqual({ lacksGusts: dangers === 0, unknown: [] });
});

test('of two gales in one day both are met, each from its first hour and with its worst wind', () => {
  const knAt: Record<number, number> = { 3: 36, 4: 45, 5: 38, 14: 37, 18: 40 };
  const points = forecasts(RUN, (hour) => ({ windKn: knAt[hour] ?? 12 }));
  const gales = galesToMeet(checkInput({ points })).map(({ timeMs, untilMs, strain }) =>
    [(timeMs - RUN) / HOUR_MS, (untilMs - RUN) / HOUR_MS, strain * 30].map(Math.round),
  );
  expect(gales).toEqual([
    [3, 5, 45],
    [14, 18, 40],
  ]);
});

test('a gale behind the end of the service’s forecast counts if a file on board has it', async () => {
  const input = checkInput({ file: biscayFile(storm, 240) }, RUN, { departureMs: RUN + 8 * DAY_MS });
  expect(weatherToMeet(input).alerts[0]).toMatchObject({ severity: 'danger' });
  expect((await checkRouteDanger(input)).alerts[0]).toMatchObject({ isMetByBoat: true, severity: 'danger' });
});

test.each([
  { lastFixMs: RUN + 5 * HOUR_MS, isClear: true },
  { lastFixMs: RUN, isClear: false },
  { lastFixMs: null, isClear: false },
])(
  'in fair weather a way from a lost position is clear only for three hours: $isClear',
  async ({ lastFixMs, isClear }) => {
    const nowMs = RUN + 6 * HOUR_MS;
    const start = { isUnderWay: true, lastFixMs };
    const { alerts, knownUntilMs } = await checkRouteDanger(
      checkInput({ points: forecasts(nowMs) }, nowMs, start),
    );
    expect([alerts, knownUntilMs !== null]).toEqual([[], isClear]);
  },
);

test('a fair week is clear, a gap in the data is reported by leg and day, and a departure in 20 days is too early', async () => {
  const fair = await checkRouteDanger(
    checkInput({ points: forecasts(RUN + 6 * HOUR_MS) }, RUN + 6 * HOUR_MS),
  );
  expect(fair).toMatchObject({ alerts: [], unknown: [], knownUntilMs: RUN + 7 * DAY_MS - HOUR_MS });
  expect(fair.knownDays).toHaveLength(7);
  expect(fair.checkedNm).toBeCloseTo(haversineNm(USHANT.lat, USHANT.lng, CORUNNA.lat, CORUNNA.lng), -1);
  const noSea = forecasts(RUN, (hour) => (hour === 30 ? { wavesM: null } : {}));
  const { unknown } = await checkRouteDanger(checkInput({ points: noSea }));
  expect(unknown).toEqual([{ waypointIndex: 0, days: ['2026-06-02'], missingParts: ['sea'] }]);
  const later = checkInput({ points: forecasts(RUN) }, RUN, { departureMs: RUN + 20 * DAY_MS });
  expect(await checkRouteDanger(later)).toMatchObject({
    isTooEarly: true,
    knownUntilMs: null,
    knownDays: [],
  });
});

test.each([
  { why: 'a straight route', legsNm: [120], samplesNm: [0, 50, 100, 120] },
  { why: 'a route that ends just after a sample', legsNm: [102], samplesNm: [0, 50, 100] },
  { why: 'legs shorter than 50 NM', legsNm: [30, 30, 20, 30], samplesNm: [0, 50, 100, 110] },
  { why: 'a route with two waypoints at the same position', legsNm: [60, 0, 30], samplesNm: [0, 50, 90] },
])('a sample every 50 NM: $why', ({ legsNm, samplesNm }) => {
  const NM_PER_DEGREE = haversineNm(0, 0, 1, 0);
  const ends = [0, ...legsNm.map((_, i) => legsNm.slice(0, i + 1).reduce((sum, nm) => sum + nm))];
  const samples = resampleRouteEveryNm(
    ends.map((nm) => ({ lat: nm / NM_PER_DEGREE, lng: 179 })),
    50,
  );
  expect(samples.map(({ lat }) => Math.round(lat * NM_PER_DEGREE))).toEqual(samplesNm);
});
