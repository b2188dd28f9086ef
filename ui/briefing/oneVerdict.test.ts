/*
 * Puts each case of weather to the separate ways of judging a departure and expects one verdict
 * from them. The weather is a function of place and time, which goes into a row of forecast points
 * for the drawn passage and into a grid for the direct and computed routes. The first table also
 * compares texts, alerts and timeline; the second sets a computed way against a drawn one, also in
 * a newer forecast; the last test plans a computed passage with a wait as a route. Hours count
 * from `RUN`, and the planned departure is an hour after it.
 */
import { beforeAll, expect, test } from 'vitest';
import { haversineNm, type LatLng, placeOnLeg } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { checkRouteDanger } from '../ahead/danger/routeDanger';
import { compareDepartureTimes } from '../ahead/timeline/compareDepartureTimes';
import { buildRouteWeatherTimeline, isMarked } from '../ahead/timeline/routeWeather';
import { alertsOfVerdict, alertsOnTheWay, hoursOnTheWay } from '../ahead/watch/predictiveAlerts';
import { textsIn } from '../core/i18n/texts';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { knownStreams, placesOn } from '../ocean/streams/streamsAlongWays';
import { sailedLegs } from '../planning/passage/useSafeLegs';
import { judgedDeparture, rejudged } from '../routing/departures/judgedDeparture';
import { reasonText } from '../routing/departures/reasonText';
import { inWeatherOnBoard } from '../routing/departures/weatherOnBoard';
import { defaultIsochroneConfig } from '../routing/isochroneConfig';
import { passageWaypoints } from '../routing/panel/passageWaypoints';
import { biscayPassage, CORUNNA, RUN, USHANT } from '../routing/passage/biscayForTests';
import { dangersMet } from '../routing/passage/dangersMet';
import { judgedPassage } from '../routing/passage/judgedPassage';
import { cycloneAt, judgingForTests, noCyclones } from '../routing/passage/judgingForTests';
import { simulatePassage } from '../routing/passage/simulatePassage';
import { computePassage } from '../routing/router/computePassage';
import { sampleDirectRoute } from '../routing/router/directRoute';
import { CRUISER, CRUISER_TASK } from '../routing/router/passagesForTests';
import { withWorstHours } from '../routing/router/worstHours';
import { waitsOf } from '../routing/waits';
import { type AlertThresholds, WEATHER_THRESHOLDS } from '../weather/alertThresholds';
import { forecastForTests, type HourForTest } from '../weather/at/forecastForTests';
import type { WeatherGrid, WeatherLookUps } from '../weather/passage/weatherGrid';
import { riskOf } from './legWeather';
import { plainBriefing } from './plainBriefing';

// The same weather is put to every view that judges a departure: they must tell the same danger.

beforeAll(ensureLandLoaded);

/** The weather at a part of the way, from 0 to 1, some hours after `RUN`. What it leaves out is fair. */
type Weather = (part: number, hour: number) => HourForTest;

/**
 * A row of the first table. What it leaves out gets its default at the top of the test, such as
 * the way from `USHANT` to `CORUNNA`.
 */
interface Case {
  weather: string;
  way?: readonly [LatLng, LatLng];
  /**
   * Parts count from the start of the whole way, even if the boat is half-way.
   */
  at?: Weather;
  /**
   * The weather ends before this hour: with 18, the grid gives null from hour 18 on.
   */
  forecastHours?: number;
  /** Cyclone advisories; by default there are some, without a cyclone. */
  advisories?: 'cone' | 'missing';
  /** Hours after `RUN` at which the cyclone is in the middle of its cone. It comes from the west, 10 degrees a day. */
  cycloneHour?: number;
  /** Instead of the default ones. */
  limits?: AlertThresholds;
  /** The boat is half-way, and the first half lies behind her. */
  isHalfWay?: boolean;
  verdict: 'GO' | 'CAUTION' | 'WAIT';
  /**
   * Words expected in the last line of the briefing and, unless the verdict is GO, in the reason
   * of each judged departure.
   */
  told: string;
  /** The wind is strongest half-way. */
  isInMiddle?: boolean;
}

/** One in the middle of the way, falling to nothing an eighth of it before and behind. */
const middle = (part: number) => Math.max(0, 1 - 8 * Math.abs(part - 0.5));
/**
 * In the middle there are 52 kn with gusts of 60. A sixteenth of the way from it, `middle` is 0.5,
 * which gives 32 kn and gusts of 37.5. From an eighth on, it is 12 and 15.
 */
const gale: Weather = (part) => ({ windKn: 12 + 40 * middle(part), gustKn: 15 + 45 * middle(part) });

/** Limits of a sailor who minds no gale. */
const HIGH_LIMITS: AlertThresholds = {
  ...WEATHER_THRESHOLDS,
  windSpeedWarn: 50,
  windSpeedDanger: 60,
  windGustWarn: 60,
  waveHeightWarn: 8,
  waveHeightDanger: 12,
};
/**
 * The ends are 4 degrees of longitude apart, though their plain difference is 356. A mean of the
 * two numbers would put the middle on the wrong side of the earth.
 */
const ACROSS_180 = [
  { lat: -36, lng: 178 },
  { lat: -33, lng: -178 },
] as const;

/**
 * The rows with GO guard against false alarms: if all values are known, they must give no warning
 * and no marked hour.
 */
const CASES: Case[] = [
  { weather: 'fair', verdict: 'GO', told: 'conditions for this departure' },
  {
    weather: 'a gale between the waypoints',
    at: gale,
    verdict: 'WAIT',
    told: 'kts of wind',
    isInMiddle: true,
  },
  {
    weather: 'a gale that the boat meets after the end of the forecast',
    at: gale,
    forecastHours: 18,
    verdict: 'WAIT',
    told: 'kts of wind',
  },
  {
    weather: 'a gale only in gusts',
    // The wind stays at 12 kn, so only gusts can raise the verdict. They reach 45 kn at the very
    // middle; "gusts of 4" also matches a somewhat lower value from an hour when the boat is near
    // it.
    at: (part) => ({ windKn: 12, gustKn: 15 + 30 * middle(part) }),
    verdict: 'CAUTION',
    told: 'gusts of 4',
  },
  {
    weather: 'a gale only in the sea',
    // Waves grow from 1 m to 6 m in the middle, while the wind stays fair.
    at: (part) => ({ wavesM: 1 + 5 * middle(part) }),
    verdict: 'WAIT',
    told: 'm of sea',
  },
  {
    weather: 'a breaking sea',
    // The steep sea covers the parts from 0.375 to 0.625, where `middle` is above zero: a quarter
    // of the way.
    at: (part) => (middle(part) > 0 ? { wavesM: 2.4, periodS: 4.5 } : {}),
    verdict: 'CAUTION',
    told: 'Breaking sea',
  },
  {
    weather: 'a sea without a period, which may break',
    // The same sea as in the row before, but with a period of 0, which has to be told as unknown
    // and not as a very short one.
    at: (part) => (middle(part) > 0 ? { wavesM: 2.4, periodS: 0 } : {}),
    verdict: 'CAUTION',
    told: 'wave period unknown',
  },
  {
    weather: 'a fall of 16 hPa in six hours',
    // The pressure stays at 1020 hPa until hour 15, falls by about 2.7 hPa an hour, and stays at
    // 1004 from hour 21. It does so everywhere at once, so the boat's own movement makes no
    // difference.
    at: (_, hour) => ({ hPa: 1020 - (16 / 6) * Math.max(0, Math.min(6, hour - 15)) }),
    verdict: 'CAUTION',
    told: 'falls by 16 hPa in 6 hours',
  },
  {
    weather: 'no pressure, so that a fall would not show',
    // Null says that the value is unknown. Left out, it would be a fair 1020 hPa.
    at: () => ({ hPa: null }),
    verdict: 'CAUTION',
    told: 'Pressure unknown',
  },
  { weather: 'the cone of a cyclone', advisories: 'cone', verdict: 'CAUTION', told: 'cone of cyclone ANA' },
  {
    weather: 'a cyclone in its cone when the boat is there',
    advisories: 'cone',
    cycloneHour: 36,
    verdict: 'WAIT',
    told: 'Cyclone ANA is forecast',
  },
  {
    weather: 'such a cyclone ahead of a boat half-way, across 180° in the south',
    way: ACROSS_180,
    isHalfWay: true,
    advisories: 'cone',
    cycloneHour: 12,
    verdict: 'WAIT',
    told: 'Cyclone ANA is forecast',
  },
  {
    weather: 'no waves and gusts on half of the way',
    at: (part) => (part > 0.5 ? { gustKn: null, wavesM: null } : {}),
    verdict: 'CAUTION',
    told: 'Sea unknown',
  },
  {
    weather: 'a gale across 180°, in the south',
    way: ACROSS_180,
    at: gale,
    verdict: 'WAIT',
    told: 'kts of wind',
    isInMiddle: true,
  },
  {
    weather: 'wind against an ocean current',
    // Wind from 30° blows towards 210°, and the current sets towards 20°: they are 170° apart,
    // nearly head-on.
    at: () => ({ windKn: 19, gustKn: 22, fromDeg: 30, wavesM: 2.2, currentKn: 2.8, currentTowardsDeg: 20 }),
    verdict: 'CAUTION',
    told: 'Wind against current',
  },
  {
    weather: 'wind with an ocean current, which is no tidal race',
    way: [CORUNNA, USHANT],
    // Wind from 210° blows towards 30°, only 10° from the current's direction. The current is
    // stronger than in the row before, so this row shows that its speed alone raises no warning.
    at: () => ({ windKn: 15, fromDeg: 210, wavesM: 2, currentKn: 3.2, currentTowardsDeg: 20 }),
    verdict: 'GO',
    told: 'conditions for this departure',
  },
  {
    weather: 'a tidal race between the waypoints',
    way: [
      { lat: 48.2, lng: -4.75 },
      { lat: 47.88, lng: -4.787 },
    ],
    // This weather has no current in it, so the race must be found from the place and the time.
    at: () => ({ windKn: 12, wavesM: 2 }),
    verdict: 'CAUTION',
    told: 'Tidal race',
  },
  {
    weather: 'a gale within the high limits of the sailor',
    // All values are below the warnings of `HIGH_LIMITS`: 44 kn under 50, gusts of 52 under 60,
    // waves of 6 m under 8. The verdict is WAIT all the same, so high limits don't make a gale
    // acceptable.
    at: () => ({ windKn: 44, gustKn: 52, wavesM: 6, periodS: 11 }),
    limits: HIGH_LIMITS,
    verdict: 'WAIT',
    told: '44 kts of wind',
  },
  {
    weather: 'the cyclone season without advisories',
    way: [
      { lat: 25, lng: -60 },
      { lat: 28, lng: -62 },
    ],
    advisories: 'missing',
    verdict: 'CAUTION',
    told: 'without current cyclone advisories',
  },
  {
    weather: 'the cone of a cyclone with a gale before it',
    at: gale,
    advisories: 'cone',
    verdict: 'WAIT',
    told: 'cone of cyclone ANA',
  },
  {
    weather: 'a breaking sea ahead of a boat half-way, across 180° in the south',
    way: ACROSS_180,
    isHalfWay: true,
    // The boat starts at part 0.5, so this stretch is still ahead of her.
    at: (part) => (part > 0.7 && part < 0.8 ? { wavesM: 2.4, periodS: 4.5 } : {}),
    verdict: 'CAUTION',
    told: 'Breaking sea',
  },
  {
    weather: 'a gale behind a boat half-way',
    isHalfWay: true,
    // It blows only before part 0.3, and the boat starts at 0.5. Neither the verdict nor the
    // warnings may count it.
    at: (part) => (part < 0.3 ? { windKn: 50, gustKn: 60, wavesM: 7 } : {}),
    verdict: 'GO',
    told: 'conditions for the way ahead',
  },
  {
    weather: 'a gale that begins an hour after the boat has passed',
    // Hour 33 here and hour 29 in the next row are set by the time at which the boat is half-way.
    // A change to her polar or to the fair wind can move that time and make these hours wrong.
    at: (part, hour) => (part < 0.5 && hour > 33 ? { windKn: 45, gustKn: 60, wavesM: 6 } : {}),
    verdict: 'CAUTION',
    told: 'if you are late',
  },
  {
    weather: 'a gale that ends an hour before the boat is there',
    // The gale covers a tenth of the way, from part 0.45 to 0.55.
    at: (part, hour) => (Math.abs(part - 0.5) < 0.05 && hour < 29 ? { windKn: 45, gustKn: 60 } : {}),
    verdict: 'CAUTION',
    told: 'if it lasts longer',
  },
  {
    weather: 'wind against a current in the middle, in the south',
    way: [
      { lat: -33, lng: 29 },
      { lat: -35, lng: 26 },
    ],
    // Wind from 220° blows towards 40°, straight against a current towards 220°. Elsewhere the
    // current is weak but given, because without the two values `getCurrentAt` would tell of no
    // current at all.
    at: (part) =>
      middle(part) > 0
        ? { windKn: 22, gustKn: 24, fromDeg: 220, wavesM: 2.4, currentKn: 4, currentTowardsDeg: 220 }
        : { currentKn: 0.2, currentTowardsDeg: 220 },
    verdict: 'CAUTION',
    told: 'Wind against current',
  },
  {
    weather: 'gusts known in every second hour only',
    // The remainder is zero at even whole hours only. The grid can be asked for times between the
    // hours too, and has no gusts there either.
    at: (_, hour) => ({ gustKn: hour % 2 ? null : 12 }),
    verdict: 'CAUTION',
    told: 'Gusts unknown',
  },
];

/** The weather of a case as the router's grid has it. */
function gridOf(way: readonly [LatLng, LatLng], at: Weather, forecastHours: number): WeatherLookUps {
  const [from, to] = way;
  // The part of the way is the distance from its start divided by its length: 100 miles out on a
  // way of 400 is 0.25. A place beside the line therefore has the weather of the place on it that
  // is equally far from the start, and beyond the end the part is above 1.
  const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
  const hourAt = (lat: number, lng: number, timeMs: number) => {
    const hour = (timeMs - RUN) / HOUR_MS;
    // Weather from the day before `RUN` can be looked up too, hour -24 included. The end is
    // excluded: `forecastHours` itself has none.
    if (hour < -24 || hour >= forecastHours) return null;
    // The case is spread last, so that its values, null ones too, replace the fair ones.
    return {
      windKn: 8,
      fromDeg: 270,
      hPa: 1020,
      wavesM: 1,
      periodS: 9,
      ...at(haversineNm(from.lat, from.lng, lat, lng) / nm, hour),
    };
  };
  return {
    // A gust that the case leaves out equals the wind, while null stays null for unknown. With
    // `??` the two would be the same, and the rows with unknown gusts would test nothing.
    getWindAt(...where) {
      const hour = hourAt(...where);
      return (
        hour && {
          speed: hour.windKn,
          direction: hour.fromDeg,
          gust: hour.gustKn === undefined ? hour.windKn : hour.gustKn,
        }
      );
    },
    // The loose comparison catches an hour outside the forecast as well as unknown waves. A height
    // or period of 0 still passes.
    getWavesAt(...where) {
      const hour = hourAt(...where);
      return hour?.wavesM == null ? null : { height: hour.wavesM, period: hour.periodS };
    },
    getPressureAt: (...where) => hourAt(...where)?.hPa ?? null,
    // A current needs both speed and direction. A case without them gets null, which isn't the
    // same as slack water.
    getCurrentAt(...where) {
      const { currentKn: velocity, currentTowardsDeg: direction } = hourAt(...where) ?? {};
      return velocity === undefined || direction === undefined ? null : { velocity, direction };
    },
  };
}

// Follows a case from its weather to what the sailor reads. The three verdicts are compared first,
// since the later checks of texts, warnings and marked hours build on them.
test.each(CASES)('every view tells $weather: $verdict', async (row) => {
  const {
    way = [USHANT, CORUNNA],
    at = () => ({}),
    forecastHours = 168,
    advisories,
    cycloneHour = 120,
    limits = WEATHER_THRESHOLDS,
    isHalfWay = false,
    verdict,
    told,
    isInMiddle,
  } = row;
  const [from, to] = way;
  const half = placeOnLeg(from, to, 0.5);
  // Only the leg to sail is halved. Forecast and grid keep the whole way, so that a part means the
  // same place in both.
  const sailed = isHalfWay ? ([half, to] as const) : way;
  // With 61 points, number 30 is exactly in the middle. From one point to the next `middle`
  // changes by 8/60, which is about 5 kn in `gale`.
  const points = Array.from({ length: 61 }, (_, i) =>
    forecastForTests(placeOnLeg(from, to, i / 60), RUN, (hour) => at(i / 60, hour), { hours: forecastHours }),
  );
  const onHand = { file: null, areas: [], points, warningsAtMs: RUN };
  const passageInput = biscayPassage(null, {
    legs: [sailed],
    isUnderWay: isHalfWay,
    polar: CRUISER,
    departureMs: RUN + HOUR_MS,
    onHand,
    limits,
  });
  // Stands for a failed download. It must not look like `noCyclones`, in which advisories came and
  // told of none.
  const noneReceived = { ...noCyclones(RUN), run: null, isWhole: false, hasFailed: true };
  const cyclones = { cone: cycloneAt(placeOnLeg(from, to, 0.6), cycloneHour), missing: noneReceived };
  const judging = judgingForTests(RUN, {
    cyclones: advisories ? cyclones[advisories] : noCyclones(RUN),
    limits,
  });

  const passage = simulatePassage(passageInput);
  const drawn = judgedPassage(passage, judging);
  const departures = await compareDepartureTimes(passageInput, judging);
  // Of the departures compared, this is the one at the time of the drawn passage. If none has that
  // time, the verdict is undefined and the comparison below fails.
  const planned = departures.find(
    ({ departureTime }) => departureTime.getTime() === passageInput.departureMs,
  );

  const streams = knownStreams(placesOn(sailed), RUN, RUN + 3 * DAY_MS, []);
  const weather = gridOf(way, at, forecastHours);
  const sailing = {
    way: sailed,
    departure: passageInput.departureMs,
    polar: CRUISER,
    speedKn: 6,
    weather,
    streams,
  };
  // Takes its weather from the grid instead of the forecast points, so its verdict comes by
  // another road than that of the drawn passage.
  const directRoute = withWorstHours(sampleDirectRoute(sailing), weather, { streams });
  const direct = judgedDeparture({ optimizedRoute: directRoute }, passageInput.departureMs, judging);

  const check = await checkRouteDanger({
    passage,
    waypoints: way,
    onHand,
    limits,
    cyclones: judging.cyclones,
    nowMs: RUN,
  });
  // The briefing takes these as well. They are the same in each case, so that a difference in its
  // text comes from the weather.
  const unused = {
    speedKn: 6,
    polar: CRUISER,
    climatology: null,
    refuges: [],
    isPast: false,
    synopsis: null,
  };
  const facts = { passage, judged: drawn, check, ...unused, heatwaves: null };
  const wholeBriefing = plainBriefing(facts, 'en');
  // Verdict and reason are looked for in the last line only, so that a mention further up can't
  // stand in for them.
  const briefing = wholeBriefing.split('\n').at(-1);

  const t = textsIn('en');
  expect({ drawn: drawn.verdict, planned: planned?.verdict, direct: direct.verdict }).toEqual({
    drawn: verdict,
    planned: verdict,
    direct: verdict,
  });
  expect(briefing).toContain(`**${verdict}**`);
  expect(briefing).toContain(told);
  // Missing advisories count here too: the days without them must be listed just like those in a
  // cone.
  expect(check.cycloneDays.length > 0).toBe(advisories !== undefined);
  // No single source has to know each danger. Together they must give something for CAUTION and
  // WAIT, and nothing for GO.
  const warnings = [
    ...check.alerts,
    ...alertsOnTheWay(hoursOnTheWay(passage, onHand), passage.departureMs, limits),
    ...alertsOfVerdict(passage, drawn, limits),
  ];
  // Where values are missing, the gap itself can be the reason for CAUTION, with no danger to warn
  // of or to mark. Both checks are then left out.
  const isKnown = check.unknown.length === 0 && !check.lacksGusts;
  if (isKnown) expect(warnings.length > 0).toBe(verdict !== 'GO');
  const rows = buildRouteWeatherTimeline(passage, limits, dangersMet(passage, drawn));
  if (isKnown) expect(rows.some((row) => isMarked(row, limits))).toBe(verdict !== 'GO');
  // Days on which the boat isn't on the leg have no `met` and are skipped.
  const printed = check.legDays.flatMap(({ met, isMetKnown }) =>
    met ? [riskOf(met, isMetKnown, limits)] : [],
  );
  // The departure is only a CAUTION, yet the day is printed as danger: `riskOf` returns that for a
  // `seaRisk` of 2 even if no limit is reached.
  if (told === 'Breaking sea') expect(printed).toContain('danger');
  if (verdict === 'GO') return;
  expect(wholeBriefing).not.toContain('Nothing that you meet');
  // Of the rows that get this far, only the one with 18 hours has its gale after the end of the
  // forecast, and only there may the briefing say this.
  expect(wholeBriefing.includes('still blow on your way')).toBe(forecastHours === 18);
  // The fallback is for the type alone: without `planned`, the comparison of the verdicts has
  // already failed.
  for (const judged of [drawn, planned ?? drawn, direct]) expect(reasonText(judged, t)).toContain(told);
  if (!isInMiddle) return;
  // Without a worst hour the place is 0°, 0°, far more than 10 miles from the middle, so the test
  // fails as it should.
  const { lat, lng, timeMs } = passage.legs[0]?.worst ?? { lat: 0, lng: 0, timeMs: 0 };
  expect(haversineNm(lat, lng, half.lat, half.lng)).toBeLessThan(10);
  const metAt = check.alerts.find(({ isMetByBoat }) => isMetByBoat)?.timeMs;
  // The alert, the direct route and the passage must put the strongest wind within an hour of each
  // other.
  for (const toldMs of [metAt, directRoute.windiest?.time])
    expect(Math.abs((toldMs ?? 0) - timeMs)).toBeLessThanOrEqual(HOUR_MS);
});

/** A forecast: its weather, and how many hours it has. */
interface Forecast {
  at?: Weather;
  forecastHours?: number;
}

// A way is computed in one forecast, and read again in the one of today, in which the same line is drawn.
test.each<{
  weather: string;
  /**
   * The forecast in which the router computes the way.
   */
  run: Forecast;
  /**
   * The forecast in which both ways are judged. Left out, it is `run` itself.
   */
  today?: Forecast;
  cycloneHour?: number;
  verdict: 'GO' | 'CAUTION' | 'WAIT';
}>([
  { weather: 'fair weather', run: {}, verdict: 'GO' },
  {
    weather: 'a current across the way',
    run: { at: () => ({ windKn: 12, currentKn: 2.5, currentTowardsDeg: 295 }) },
    verdict: 'GO',
  },
  {
    weather: 'a current with her in which she can’t turn back',
    run: { at: () => ({ currentKn: 5.5, currentTowardsDeg: 205 }) },
    verdict: 'CAUTION',
  },
  {
    weather: 'gusts beyond her limits',
    run: {},
    today: { at: (part) => ({ windKn: 12, gustKn: 12 + 37 * middle(part) }) },
    verdict: 'WAIT',
  },
  {
    weather: '37 kn of wind in a newer forecast',
    run: {},
    today: { at: (part) => ({ windKn: 12 + 25 * middle(part), gustKn: 15 + 25 * middle(part) }) },
    verdict: 'WAIT',
  },
  {
    weather: 'a gale soon after the arrival in a newer forecast',
    run: {},
    today: { at: (part, hour) => (part === 1 && hour > 72 ? { windKn: 38, gustKn: 45 } : {}) },
    verdict: 'CAUTION',
  },
  {
    weather: 'a gale behind the end of the run’s forecast',
    run: { forecastHours: 18 },
    today: { at: gale },
    verdict: 'WAIT',
  },
  {
    weather: 'a cyclone behind the end of the forecast',
    run: { forecastHours: 18 },
    cycloneHour: 36,
    verdict: 'WAIT',
  },
])('drawn and computed ways tell $weather: $verdict', async (row) => {
  // The default is the same object, not a copy: the comparison `today !== run` further down
  // depends on it.
  const { run, today = run, cycloneHour, verdict } = row;
  const way = [USHANT, CORUNNA] as const;
  const departureMs = RUN + HOUR_MS;
  const cyclones = cycloneHour ? cycloneAt(placeOnLeg(...way, 0.6), cycloneHour) : noCyclones(RUN);
  const judging = judgingForTests(RUN, { cyclones });
  // The drawn passage sees only today's forecast, and the router only that of `run`, through
  // `grid`.
  const points = Array.from({ length: 61 }, (_, i) =>
    forecastForTests(placeOnLeg(...way, i / 60), RUN, (hour) => today.at?.(i / 60, hour) ?? {}, {
      hours: today.forecastHours ?? 168,
    }),
  );
  const onHand = { file: null, areas: [], points, warningsAtMs: RUN };
  const drawnPassage = simulatePassage(
    biscayPassage(null, { legs: [way], polar: CRUISER, departureMs, onHand }),
  );
  const drawn = judgedPassage(drawnPassage, judging);

  const { at = () => ({}), forecastHours = 168 } = run;
  // The router's grid needs bounds and a time range besides the look-ups. The range ends at the
  // last hour that has weather: 17 hours after `RUN` for a forecast of 18.
  const grid = {
    ...gridOf(way, at, forecastHours),
    bounds: { south: 41, north: 51, west: -13, east: -1 },
    series: {},
    timeRange: { startMs: RUN, endMs: RUN + (forecastHours - 1) * HOUR_MS },
  } as unknown as WeatherGrid;
  const config = defaultIsochroneConfig(departureMs);
  const task = { ...CRUISER_TASK, legs: [[way]], config, now: RUN };
  const found = judgedDeparture(await computePassage(task, grid), departureMs, judging);
  const limits = found.coveredShare === undefined ? judging.never : null;
  // The computed route is given today's weather, and `rejudged` then replaces the verdict from the
  // run. Without both steps a gale in the newer forecast would go unnoticed.
  const route = found.route && inWeatherOnBoard(found.route, onHand, limits);
  const computed = rejudged({ ...found, route }, judging);
  expect({ drawn: drawn.verdict, computed: computed.verdict }).toEqual({ drawn: verdict, computed: verdict });
  // Durations are compared only if both ways had the same forecast in full length. Otherwise they
  // may differ.
  if (today !== run || run.forecastHours) return;
  const hours = (drawnPassage.arrivalMs - departureMs) / HOUR_MS;
  // Allows 3 percent, or an hour and a half in 50. Without a route the share is 0, which fails.
  expect(Math.abs((route?.totalTimeHours ?? 0) / hours - 1)).toBeLessThan(0.03);
});

// The computed passage is turned into waypoints and waits and simulated as a drawn route. Then the
// rest of it is simulated once more, from a moment within the wait.
test('a computed passage with a wait, planned as a route, has the same wait, verdict and arrival', async () => {
  const way = [USHANT, CORUNNA] as const;
  const departureMs = RUN + HOUR_MS;
  // The gale bars the parts between 0.4 and 0.7 from hour 26 to hour 60. Since it ends, waiting
  // before it can be better than sailing on.
  const at: Weather = (part, hour) =>
    part > 0.4 && part < 0.7 && hour >= 26 && hour <= 60 ? { windKn: 42 } : {};
  const grid = {
    ...gridOf(way, at, 168),
    bounds: { south: 41, north: 51, west: -13, east: -1 },
    series: {},
    timeRange: { startMs: RUN, endMs: RUN + 167 * HOUR_MS },
  } as unknown as WeatherGrid;
  const task = { ...CRUISER_TASK, legs: [[way]], config: defaultIsochroneConfig(departureMs), now: RUN };
  const found = await computePassage(task, grid);
  if (!found) throw new Error('No passage was found.');
  const judging = judgingForTests(RUN, { cyclones: noCyclones(RUN) });
  const computed = judgedDeparture(found, departureMs, judging);

  const names = { route: [], departure: '', arrival: '', end: '' };
  const { waypoints, waits } = passageWaypoints(found, names, RUN);
  const points = Array.from({ length: 61 }, (_, i) =>
    forecastForTests(placeOnLeg(...way, i / 60), RUN, (hour) => at(i / 60, hour), { hours: 168 }),
  );
  const passageInput = biscayPassage(null, {
    legs: sailedLegs(waypoints, []),
    waypoints,
    waits,
    polar: CRUISER,
    departureMs,
    onHand: { file: null, areas: [], points, warningsAtMs: RUN },
  });
  const passage = simulatePassage(passageInput);
  const drawn = judgedPassage(passage, judging);
  const [wait] = waitsOf(found.optimizedRoute);
  expect(wait?.hours).toBeGreaterThan(3);
  // `toMatchObject` also compares the length of a list, so there must be exactly one wait.
  expect(waitsOf(passage.outcome.optimizedRoute)).toMatchObject([{ endMs: wait?.endMs, isForStream: false }]);
  expect([drawn.verdict, drawn.reason]).toEqual([computed.verdict, computed.reason]);
  const arrivalMs = found.optimizedRoute.points.at(-1)?.time ?? 0;
  expect(Math.abs(passage.arrivalMs - arrivalMs)).toBeLessThan(HOUR_MS / 2);

  // While she waits there, she is under way, and the rest of her passage is the same.
  const firstLeg = waypoints.findIndex(({ id }) => id === waits[0]?.waypointId);
  // Two hours before its end is surely within the wait, which was found to be longer than three.
  const duringWaitMs = (wait?.endMs ?? 0) - 2 * HOUR_MS;
  // `waypoints` stays whole, so `firstLeg` has to say where in it the shortened list of legs
  // begins.
  const ahead = { firstLeg, isUnderWay: true, legs: passageInput.legs.slice(firstLeg) };
  const rest = simulatePassage({ ...passageInput, ...ahead, departureMs: duringWaitMs });
  // A precision of -2 allows a difference of less than 50 milliseconds.
  expect(rest.arrivalMs).toBeCloseTo(passage.arrivalMs, -2);
});
