/*
 * Checks the sentences of the briefing on passages simulated from Ushant to A Coruña in invented
 * weather. `week` makes the forecasts, and `factsOf` takes them through the simulation, the
 * verdict and the check of the route for dangers, all at the same `nowMs`. `plainBriefing` turns
 * the resulting facts into the text that the patterns are matched with. Hours of weather count
 * from `RUN` and the default departure is at hour 1, so a passage of 15 hours meets only the
 * weather of hours 1 to 16. Refuges, heatwaves and bars aren't simulated: their tests put them
 * into the finished facts.
 */
import { expect, test } from 'vitest';
import { haversineNm } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { checkRouteDanger } from '../ahead/danger/routeDanger';
import type { ForecastPoint } from '../core/net/forecastPoint';
import { biscayFile, biscayPassage, CORUNNA, calm, RUN, USHANT } from '../routing/passage/biscayForTests';
import { judgedPassage } from '../routing/passage/judgedPassage';
import { cycloneAt, judgingForTests, noCyclones } from '../routing/passage/judgingForTests';
import { simulatePassage } from '../routing/passage/simulatePassage';
import { BUILTIN_POLARS } from '../routing/polar/builtinPolars';
import type { Polar } from '../routing/polar/polar';
import { WEATHER_THRESHOLDS } from '../weather/alertThresholds';
import { forecastsAlong } from '../weather/at/forecastForTests';
import { loadedWeatherForWarnings } from '../weather/at/weatherAt';
import type { CycloneAdvisories } from '../weather/cyclones/cycloneAdvisories';
import type { GribFile } from '../weather/grib/decode/gribFile';
import { buildPassageChecklist, hoursOf } from './checklist';
import { plainBriefing } from './plainBriefing';
import { quietDays } from './quietDays';

/** Returns the weather of an hour, counted from the start of the forecast. */
type HourAt = Parameters<typeof forecastsAlong>[2];

/** Forecasts from Ushant to A Coruña. */
const week = (hourAt?: HourAt, hours?: number): ForecastPoint[] =>
  forecastsAlong([USHANT, CORUNNA], RUN, hourAt, { hours, fetchedAt: RUN });

interface Case {
  points?: ForecastPoint[];
  departureMs?: number;
  /**
   * Moving this alone makes the forecast older, because `week` keeps `RUN` as the time of
   * fetching. The default cyclone advisories move along with it.
   */
  nowMs?: number;
  /** By default the passage takes 15 hours. */
  speedKn?: number;
  /**
   * Used for the simulation only: the facts keep `polar: null`, so the text never names it.
   */
  polar?: Polar;
  isOverLand?: boolean;
  /**
   * Loaded beside the points, not instead of them, so two sources can differ about the same hour.
   */
  file?: GribFile;
  cyclones?: CycloneAdvisories;
}
/**
 * Dividing this by a number of hours gives the speed that makes the passage last that long:
 * `WAY_NM / 40` takes 40 hours.
 */
const WAY_NM = haversineNm(USHANT.lat, USHANT.lng, CORUNNA.lat, CORUNNA.lng);

/** Simulates the passage from Ushant to A Coruña for a case. Returns what the briefing is written from. */
async function factsOf({
  points = week(),
  departureMs = RUN + HOUR_MS,
  nowMs = RUN,
  speedKn = WAY_NM / 15,
  polar,
  isOverLand = false,
  file,
  cyclones = noCyclones(nowMs),
}: Case) {
  const onHand = loadedWeatherForWarnings({ file: file ?? null, areas: [], points }, nowMs);
  const passage = simulatePassage(
    biscayPassage(null, { departureMs, speedKn, onHand, polar: polar ?? null }),
  );
  const leg = { legIndex: 0, from: USHANT, to: CORUNNA, stretches: [{ from: 0, to: 1 }] };
  // The crossing of land is stated here as the result of a finished check, over the whole leg; no
  // coastline is tested.
  const closed = { affected: isOverLand ? [leg] : [], isChecking: false };
  // The verdict and the check of the coming days must get the same advisories, or the briefing
  // could contradict itself.
  const judging = judgingForTests(nowMs, { closed, cyclones });
  const waypoints = [{ ...USHANT, name: 'Ushant' }, CORUNNA];
  const toJudge = {
    passage,
    waypoints,
    onHand,
    limits: WEATHER_THRESHOLDS,
    cyclones: judging.cyclones,
    nowMs,
  };
  // `speedKn` only fills in the sentence on the planned speed, so it stays 6 at whatever speed the
  // case is simulated. Distance and duration come from the passage.
  return {
    passage,
    judged: judgedPassage(passage, judging),
    check: await checkRouteDanger(toJudge),
    speedKn: 6,
    polar: null,
    climatology: null,
    refuges: [],
    isPast: false,
    synopsis: null,
    heatwaves: null,
  };
}

test('a fair week is a GO, also if the waves reach the warning limit but not the danger limit', async () => {
  const facts = await factsOf({});
  expect(plainBriefing(facts, 'en')).toContain('**GO** · Favourable conditions');
  expect(plainBriefing(facts, 'fr')).toContain('Rien de ce que vous rencontrez n’atteint vos limites.');
  // The verdict stays GO, but an alert that the boat meets replaces "Favourable conditions" by the
  // sentence on the warning limits. The `s` flag lets the pattern reach from the section on wind
  // and sea to the recommendation further down.
  const choppy = plainBriefing(await factsOf({ points: week(() => ({ wavesM: 2.7 })) }), 'en');
  expect(choppy).toMatch(
    /Reaches your warning limits: .*2\.7m.*\*\*GO\*\* · .* reaches your warning limits/s,
  );
  expect(choppy).not.toMatch(/beyond your limits/i);
});

test('gusts beyond the warning limit are told, also if a gale blows on the way that day while the boat is elsewhere', async () => {
  // Both values fall on the first day, whose worst alert is the 45 knots that she misses. The 28
  // knots are told only because `metAlertsOf` then takes that day's `alertMetByBoat`.
  const gusty = week((hour) => ({ gustKn: hour < 18 ? 28 : 45 })); // she arrives after 16 hours
  expect(plainBriefing(await factsOf({ points: gusty }), 'en')).toMatch(
    /Reaches your warning limits: .*Gusts 28 kts.*\*\*GO\*\* · .* reaches your warning limits/s,
  );
});

// Each case spoils one condition of a plain GO and leaves the other defaults. With 8 hours of
// forecast, for example, a passage over hours 1 to 16 has known weather for about 7 of its 15
// hours, hence the share of the way in the text.
test.each<Case & { why: string; says: RegExp }>([
  { why: 'no forecast', points: [], says: /No weather known for this departure/ },
  {
    why: 'a forecast of the day before yesterday',
    nowMs: RUN + 2 * DAY_MS,
    departureMs: RUN + 2 * DAY_MS,
    says: /more than a day old/,
  },
  {
    why: 'a departure in three weeks',
    departureMs: RUN + 21 * DAY_MS,
    says: /No forecast reaches your departure yet/,
  },
  {
    why: 'half the passage beyond the forecast',
    points: week(undefined, 8),
    says: /where it is known.*judged by the first \d+ % of the way only/s,
  },
  { why: 'a route over land', isOverLand: true, says: /The route crosses land/ },
  { why: 'an unknown sea', points: week(() => ({ wavesM: null })), says: /Sea unknown/ },
  {
    why: 'unknown gusts',
    points: week(() => ({ gustKn: null })),
    says: /Within your limits, gusts unknown\./,
  },
])('the briefing never says "go" but gives the reason: $why', async ({ why: _, says, ...conditions }) => {
  const facts = await factsOf(conditions);
  const text = plainBriefing(facts, 'en');
  expect(text).toMatch(says);
  // Over land the weather itself is known and fair, so the sentence that nothing reaches the
  // limits may stand there. In the other cases it would claim more than is known.
  for (const briefing of [text, plainBriefing(facts, 'fr')])
    expect(briefing).not.toMatch(
      conditions.isOverLand ? /\bgo\b|favo/i : /\bgo\b|favo|no weather beyond|n’atteint vos/i,
    );
});

test('the briefing names the fall of the pressure on the way, also if it rises again before the arrival', async () => {
  // The pressure is 1018 at both ends of the passage, so comparing departure with arrival would
  // call it steady. `largestFall` compares each hour with the highest before it and finds 19 hPa.
  const dip = week((hour) => ({ hPa: hour >= 6 && hour <= 9 ? 999 : 1018 }));
  expect(plainBriefing(await factsOf({ points: dip }), 'en')).toContain('falls on the way: 1018 → 999 hPa');
  expect(plainBriefing(await factsOf({}), 'en')).toContain('stays near 1020 hPa');
  // The file says a steady 1010 hPa for the first hours only: that is no fall from the forecast's 1018.
  const { timeSteps, ...file } = biscayFile(calm, 6);
  const pressure = new Float32Array(17 * 17).fill(1010);
  const steadyFile = {
    ...file,
    timeSteps: timeSteps.map((step) => ({ ...step, fields: { ...step.fields, pressure } })),
  };
  // The sources differ by 8 hPa, more than the 5 that count as steady. A single series mixed from
  // both would show a false change, so each source has its own, and the longest one, here the
  // forecast's, supplies the 1018.
  const steady = await factsOf({ points: week(() => ({ hPa: 1018 })), file: steadyFile });
  expect(plainBriefing(steady, 'en')).toContain('stays near 1018 hPa');
});

test('with a gale on the third day a passage of 15 hours is a GO today and a WAIT on that day', async () => {
  // Hours 48 to 71 are the whole of Wed 3 Jun. The default passage is over by hour 16, while a
  // departure at hour 48 sails right into the gale.
  const gale = week((hour) => (hour >= 48 && hour < 72 ? { windKn: 42, wavesM: 6 } : {}));
  const today = await factsOf({ points: gale });
  expect(today.judged.verdict).toBe('GO');
  expect(plainBriefing(today, 'en')).toMatch(/not while you sail there: Wed 3 Jun/);
  // `toMs` is the midnight at which the last quiet day begins, so this range includes all of
  // Tuesday.
  expect(quietDays(today.passage, today.check)).toEqual({ fromMs: RUN, toMs: RUN + DAY_MS });
  const onThirdDay = await factsOf({ points: gale, departureMs: RUN + 2 * DAY_MS });
  expect(onThirdDay.judged.verdict).toBe('WAIT');
  expect(plainBriefing(onThirdDay, 'en')).toMatch(/Strongest wind that you meet: 42 kts from W, force 9/);
});

test('with a cyclone near the way on the third day, only the days before it are quiet, and the briefing names it', async () => {
  // The boat arrives on the first day, so the verdict has no cyclone in it. That matters here:
  // with one, `quietDaysLines` returns nothing and both the quiet days and the lines on ANA would
  // be missing.
  const facts = await factsOf({ cyclones: cycloneAt({ lat: 46, lng: -13 }, 60) });
  expect(facts.judged.verdict).toBe('GO');
  const briefing = plainBriefing(facts, 'en');
  expect(briefing).toContain('anywhere on the way from Mon 1 Jun to Tue 2 Jun');
  expect(briefing).toMatch(/Wed 3 Jun: Cyclone ANA is forecast \d+ NM away/);
  // The weather of these days is fair, yet they don't count as quiet while the cyclone's place is
  // unknown.
  expect(briefing).toContain('Thu 4 Jun – Sat 6 Jun: Where cyclone ANA will be by then is not known');
});

test('the hours of today that have passed don’t count as quiet: at noon, 36 hours before a gale, there is time for a passage of 30 hours but not of 40', async () => {
  const gale = week((hour) => (hour >= 48 && hour < 72 ? { windKn: 42, wavesM: 6 } : {}));
  const noon = { points: gale, nowMs: RUN + 12 * HOUR_MS, departureMs: RUN + 12 * HOUR_MS };
  // `fromMs` is the midnight at which the first quiet day begins: for the longer passage that is after the gale.
  const longer = await factsOf({ ...noon, speedKn: WAY_NM / 40 });
  expect(quietDays(longer.passage, longer.check)).toMatchObject({ fromMs: RUN + 3 * DAY_MS });
  // From noon at hour 12 to the gale at hour 48 there are 36 hours: 30 fit before it, 40 don't.
  const shorter = await factsOf({ ...noon, speedKn: WAY_NM / 30 });
  expect(quietDays(shorter.passage, shorter.check)).toMatchObject({ fromMs: RUN });
});

test('the briefing for a calm names the hours under engine, and the checklist asks for the fuel for them', async () => {
  const { passage, ...facts } = await factsOf({
    points: week(() => ({ windKn: 1 })),
    polar: BUILTIN_POLARS[0],
  });
  const hours = hoursOf(passage);
  expect(plainBriefing({ passage, ...facts }, 'en')).toMatch(/Under engine for (\S+d \S+|\S+h\S*),/);
  const { motoringHours } = passage.outcome.optimizedRoute;
  // With 0 digits the two may differ by less than half an hour, so practically the whole passage
  // is under engine.
  expect(motoringHours).toBeCloseTo(hours, 0);
  const fuel = buildPassageChecklist(hours, motoringHours, 3, { draughtM: 2, isAssumed: false }).find(
    ({ category }) => category === 'fuel',
  );
  // The engine's 3 litres an hour plus a fifth in reserve, rounded up: 10 hours would need 36
  // litres.
  expect(fuel?.detail?.values.litres).toBe(Math.ceil(motoringHours * 3 * 1.2));
});

test('waypoints in a marine heatwave are listed by severity, with the day of the observation', async () => {
  const facts = await factsOf({});
  expect(plainBriefing(facts, 'en')).not.toContain('HEATWAVES');
  const hot = (category: 1 | 3, waypointName: string) => ({
    ...USHANT,
    category,
    waypointName,
    date: '2025-07-03',
  });
  // The milder one is passed first, so finding WPT 2 ahead of Ushant shows that the briefing puts
  // category 3 and above in front itself.
  const briefing = plainBriefing({ ...facts, heatwaves: [hot(1, 'Ushant'), hot(3, 'WPT 2')] }, 'en');
  expect(briefing).toMatch(
    /Observed 3 July 2025\..*hot sea at one waypoint: WPT 2 \(Severe \(III\)\)\..*at one waypoint: Ushant/s,
  );
});

test('harbours that break in an onshore sea are called so, as a refuge and as the destination', async () => {
  const facts = await factsOf({});
  expect(plainBriefing(facts, 'en')).not.toContain('breaks');
  // Only the last moment moves, so Newport is found as the destination. `judged` still belongs to
  // the Biscay passage and names no bar, so the verdict's sentence has to add this one.
  const moments = facts.passage.moments.map(
    (moment, i, { length }) => (i === length - 1 ? { ...moment, lat: 44.62, lng: -124.08 } : moment), // off Newport, Oregon
  );
  const refuge = {
    id: 'bandon',
    name: 'Bandon',
    kind: 'port',
    isApproximate: true,
    isOnlyInOsm: false,
    hasBar: true,
  } as const;
  // A refuge within 5 NM of either end would be left out; this one is some 90 NM south of the
  // moved arrival. As the only one it is picked for all three parts of the way, but named once.
  const refuges = [{ ...refuge, lat: 43.12, lng: -124.41, legIndex: 0, from: USHANT, offNm: 9, bearing: 90 }];
  const briefing = plainBriefing({ ...facts, refuges, passage: { ...facts.passage, moments } }, 'en');
  expect(briefing).toContain('Newport: breaks in an onshore sea');
  expect(briefing).toContain('Bandon (breaks in an onshore sea)');
});
