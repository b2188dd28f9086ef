/*
 * Plays hours of sailing through the copilot's rules and checks what the sailor would be told.
 * Each test gives the instruments' values as a function of the hour; `play` turns them into a
 * snapshot every ten seconds and carries the history, the pressures and the times of the last
 * values from one check to the next. The findings of each check go to a single `Telling`, whose
 * news is collected in order. Tests compare that list, the judgement at the end, or every text
 * shown on the way.
 */
import { expect, test } from 'vitest';
import { degToRad } from '../../../common/angles';
import { lookUp } from '../../core/i18n/texts';
import { type PressureSample, withPressure } from '../../onboard/instruments/scales';
import { emptySignalKSnapshot, type InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { knotsToMs, paToHpa } from '../../onboard/signalk/units';
import { BUILTIN_POLARS } from '../../routing/polar/builtinPolars';
import { buildCopilotConditions, type Observations } from './conditions';
import { type InstrumentHistorySample, sampleOf, withSample } from './instrumentHistory';
import { type Judgement, ruleBasedAdvice } from './judge';
import { type Heard, withHeard } from './silence';
import { Telling } from './telling';

const BEGIN = Date.parse('2026-06-12T20:00Z');
const HOUR_MS = 3_600_000;

/** In knots, degrees, hectopascals, metres and volts. An absent one is silent. */
interface Spoken {
  wind?: number;
  from?: number;
  apparent?: number;
  hpa?: number;
  heading?: number;
  cog?: number;
  sog?: number;
  stw?: number;
  /**
   * Below the keel, as its path in `spoken` says.
   */
  depth?: number;
  volts?: number;
  engine?: boolean;
}

function spoken(says: Spoken, now: number, seenAt: Record<string, number>): InstrumentSnapshot {
  // `seenAt` belongs to the caller and is updated here. A sensor that falls silent thus gives null
  // as its value but keeps the time at which it last spoke.
  const empty = emptySignalKSnapshot();
  const heard = <T>(path: string, value: T | undefined): T | null => {
    // Only an absent value is silent. Zero is a measurement, such as `stw: 0` at anchor, and
    // renews the time.
    if (value === undefined) return null;
    seenAt[path] = now;
    return value;
  };
  // An absent value has to skip the conversion: arithmetic would make NaN of it, which `heard`
  // would take for a measurement.
  const knots = (path: string, value?: number) => heard(path, value === undefined ? value : knotsToMs(value));
  const angle = (path: string, value?: number) => heard(path, value === undefined ? value : degToRad(value));
  const voltage = heard('electrical.batteries.house.voltage', says.volts);
  // Fields are evaluated from top to bottom, and `heard` writes to `seenAt` on the way. Its copy
  // must therefore stay behind the measured values, or it would lack their newest times. It is a
  // copy because later checks go on changing the original.
  return {
    ...empty,
    connected: true,
    navigation: {
      ...empty.navigation,
      headingTrue: angle('navigation.headingTrue', says.heading),
      courseOverGround: angle('navigation.courseOverGroundTrue', says.cog),
      speedOverGround: knots('navigation.speedOverGround', says.sog),
      speedThroughWater: knots('navigation.speedThroughWater', says.stw),
    },
    environment: {
      ...empty.environment,
      depth: heard('environment.depth.belowKeel', says.depth),
      outsidePressure: heard(
        'environment.outside.pressure',
        says.hpa === undefined ? says.hpa : 100 * says.hpa,
      ),
      wind: {
        ...empty.environment.wind,
        speedTrue: knots('environment.wind.speedTrue', says.wind),
        directionTrue: angle('environment.wind.directionTrue', says.from),
        speedApparent: knots('environment.wind.speedApparent', says.apparent),
      },
    },
    batteries:
      voltage === null ? [] : [{ id: 'house', name: 'House', voltage, current: null, stateOfCharge: null }],
    engines: says.engine ? [{ id: '0', state: 'started', revolutions: null }] : [],
    seenAt: { ...seenAt },
  };
}

interface Played {
  /** Each thing that was told, with the hour. */
  told: string[];
  /**
   * That of the last check, so it shows the state at the end of the played hours.
   */
  judgement: Judgement;
  /** All that the card has ever said. */
  read: Set<string>;
}

/** Lets a boat sail for hours, and looks every ten seconds as the program does. */
function play(hours: number, says: (hour: number) => Spoken, more: Partial<Observations> = {}): Played {
  let history: readonly InstrumentHistorySample[] = [];
  let barometer: readonly PressureSample[] = [];
  const seenAt: Record<string, number> = {};
  let heard: Heard = {};
  // One instance for the whole run, since a finding can be told once only if earlier checks are
  // remembered.
  const telling = new Telling();
  const played: Played = {
    told: [],
    judgement: { findings: [], unknown: null, nominal: null },
    read: new Set(),
  };
  // The checks lie five seconds beside the round times, so none falls exactly on a change such as
  // `hour < 1`: the nearest come at 3595 and 3605 seconds. Two hours make 720 checks.
  for (let now = BEGIN + 5000; now <= BEGIN + hours * HOUR_MS; now += 10_000) {
    const hour = (now - BEGIN) / HOUR_MS;
    // Has to come before `observed`, which takes `heardAt` from the times that this call writes.
    const data = spoken(says(hour), now, seenAt);
    const { outsidePressure } = data.environment;
    if (outsidePressure !== null) barometer = withPressure(barometer, outsidePressure, now);
    history = withSample(history, sampleOf(data, now));
    // Needs the history that already includes this check.
    heard = withHeard(heard, history);
    // `more` is spread last so that a test can replace any default, such as the position. As long
    // as no sensor has spoken at all, `heardAt` is -Infinity, the maximum of nothing.
    const observed: Observations = {
      ...{ now, history, heard, heardAt: Math.max(...Object.values(seenAt)), entry: null, destination: null },
      barometer: barometer.map(({ at, pascal }) => ({ at, hpa: paToHpa(pascal) })),
      position: { lat: 48, lng: -5 },
      polar: BUILTIN_POLARS[0] ?? null,
      ...more,
    };
    played.judgement = ruleBasedAdvice(observed, buildCopilotConditions(observed));
    const { findings, unknown, nominal } = played.judgement;
    // Collects what the judgement says before `telling` holds anything back. A set keeps each text
    // once, although 360 checks an hour may repeat it.
    for (const text of [...findings.map(({ text }) => text), unknown ?? '', nominal ?? ''])
      played.read.add(lookUp(text, 'en'));
    for (const { severity, text } of telling.news(findings, now))
      played.told.push(`${severity}: ${lookUp(text, 'en')}`);
  }
  return played;
}

/** The same noise in each run, from -1 to 1. */
function noise(seed: number) {
  let state = seed;
  return () => {
    // The product can exceed 2^53 and is then rounded, but in the same way in each run. Seed 1
    // gives 1,103,527,590 as its first state, which becomes about 0.028.
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return state / 2 ** 30 - 1;
  };
}

/**
 * The wind comes from 90° to the side of the bow, and the course differs from the heading by 5°.
 * Wind speed and pressure are left to the tests.
 */
const reaching = { heading: 90, cog: 95, sog: 6, stw: 6, from: 0, depth: 300, volts: 12.7 };

test.each([1, 2, 3, 4, 5])(
  'two hours of steady wind with gusts and a barometer of whole hectopascals: no word (%i)',
  (seed) => {
    const any = noise(seed);
    // Each check draws anew, in the order of the fields, so another `any()` shifts the draws after
    // it. The wind lies between 8 and 22 knots. The pressure sinks by just 0.8 hPa, but rounding
    // turns that into jumps between whole values.
    const { told, judgement } = play(2, (hour) => ({
      ...reaching,
      wind: 15 + 7 * any(),
      from: 25 * any(),
      heading: 90 + 8 * any(),
      cog: 95 + 15 * any(),
      hpa: Math.round(1013.5 - 0.4 * hour + 0.3 * any()),
    }));
    expect(told).toEqual([]);
    // An empty list alone would also fit rules that lack data; here they must have enough to call
    // the conditions nominal.
    expect(judgement.nominal).not.toBeNull();
  },
);

test.each([0, 0.1, 0.25, 0.4, 0.5, 0.6, 0.75, 0.9])(
  'a fall of 4 hPa in three hours is one warning (%d)',
  (phase) => {
    // Falls from hour 1 to hour 4 and is level before and after. The phase moves the steps of the
    // rounding, not their sum: with 0.4 the first step comes after 40.5 minutes (1014 to 1013),
    // with 0.6 after 4.5 minutes (1015 to 1014), and both end 4 hPa lower.
    const falling = (hour: number) => Math.round(1014 + phase - (4 / 3) * Math.min(3, Math.max(0, hour - 1)));
    const { told } = play(6, (hour) => ({ ...reaching, wind: 14, hpa: falling(hour) }));
    expect(told).toEqual([
      'warning: Rapid pressure drop detected (-4.0 hPa). Weather deterioration possible. Consider seeking shelter.',
    ]);
  },
);

/**
 * Swings between 1010.9 and 1014.1 before rounding, with a high at hour 10 and every twelve hours
 * from there. The steepest three hours change it by about 2.3 hPa, which whole hectopascals can
 * show as 3.
 */
const tide = (hour: number) => Math.round(1012.5 + 1.6 * Math.cos((2 * Math.PI * (hour - 10)) / 12));
const quiet = { ...reaching, wind: 14, hpa: 1015 };
/**
 * Heading and wind are both 90°, so the boat lies with her bow to the wind.
 */
const atAnchor = { ...quiet, sog: 0.2, stw: 0, from: 90, depth: 6 };
const { depth: _, ...offSoundings } = quiet;
/**
 * Shared by the cases below, which draw from it as they run. The numbers of a case therefore
 * depend on the cases that ran before it.
 */
const any = noise(7);

// Each case has a disturbance that must not be reported at any time in its hours. Some are brief:
// the windlass pulls the voltage down for 72 seconds every half hour, and the fish shows 4 m for
// 18 seconds every 18 minutes.
test.each<[string, number, (hour: number) => Spoken]>([
  ['the tide of the air in the tropics', 48, (hour) => ({ ...quiet, hpa: tide(hour) })],
  ['a foul tide of three knots', 2, () => ({ ...quiet, sog: 3 })],
  ['an engine that stops, with its charger', 3, (hour) => ({ ...quiet, volts: hour < 1 ? 14.2 : 12.8 })],
  ['a windlass', 2, (hour) => ({ ...quiet, volts: hour % 0.5 < 0.02 ? 11.2 : 12.7 })],
  ['a fish under the sounder', 2, (hour) => ({ ...quiet, depth: hour % 0.3 < 0.005 ? 4 : 80 })],
  [
    'a boat that tacks every twenty minutes',
    3,
    (hour) => {
      const heading = Math.floor(3 * hour) % 2 ? 48 : 312;
      // Lasts 24 seconds, thus two checks. The heading is already that of the new tack while the
      // course is still 0°, so they differ by 48° for that time.
      const isTurning = (3 * hour) % 1 < 0.02;
      return { ...quiet, heading, cog: isTurning ? 0 : heading, stw: isTurning ? 2 : 5 };
    },
  ],
  [
    'a blow at anchor, where the boat swings',
    3,
    () => ({ ...atAnchor, wind: 27 + 2 * any(), heading: 90 + 30 * any(), cog: 180 + 170 * any() }),
  ],
  ['a calm at anchor', 3, () => ({ ...atAnchor, wind: 2 + any(), from: 180 + 170 * any() })],
  ['a boat that motors into the wind', 2, () => ({ ...quiet, wind: 18, from: 90, stw: 5, engine: true })],
  ['a blow on a mooring in the stream', 3, () => ({ ...atAnchor, stw: 3, wind: 27, from: 125 })],
  [
    'a sounder that finds no bottom',
    2,
    (hour) => (hour % 0.1 < 0.02 ? { ...quiet, depth: 3 } : offSoundings),
  ],
])('%s is no news', (_, hours, says) => {
  expect(play(hours, says).told).toEqual([]);
});

// The expected texts follow from the slopes. The shore rises by 200 m an hour, which makes 8.3 m
// in 150 seconds. In the case with two shoals the depth falls from hour 1 and again from hour 2.5,
// each time to 16 m, and both are told.
test.each<[string, (hour: number) => Spoken, string[]]>([
  [
    'a front',
    (hour) => ({ ...quiet, wind: hour < 2 ? 18 : 34, from: hour < 2 ? 310 : 20 }),
    [
      'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.',
      'warning: Wind shifted 70° in 30 min — veering',
    ],
  ],
  [
    'a shore that comes up',
    (hour) => ({ ...quiet, depth: Math.max(8, 60 - 200 * Math.max(0, hour - 1)) }),
    ['caution: Depth shoaling: 19.7m (lost 8.3m)', 'warning: Depth shoaling: 9.7m (lost 8.3m)'],
  ],
  [
    'a battery that empties',
    (hour) => ({ ...quiet, volts: 12.8 - 0.4 * hour }),
    [
      'caution: Battery draining: House 12.2V (dropped 0.5V)',
      'warning: Battery draining: House 12.0V (dropped 0.8V)',
    ],
  ],
  [
    'a battery that empties over a whole night',
    (hour) => ({ ...quiet, volts: 12.2 - 0.12 * hour }),
    ['warning: Battery nearly empty: House 12.0V'],
  ],
  [
    'a shoal an hour after the last one',
    (hour) => ({ ...quiet, depth: Math.max(16, 60 - 200 * Math.max(0, (hour % 1.5) - 1)) }),
    ['caution: Depth shoaling: 19.7m (lost 8.3m)', 'caution: Depth shoaling: 19.7m (lost 8.3m)'],
  ],
  [
    'one sensor after the other',
    (hour) => ({
      ...{ cog: 95, sog: 6, stw: 6 },
      ...(hour < 0.5 && { depth: 6 }),
      ...(hour < 1 && { heading: 90 }),
      ...(hour < 1.5 && { wind: 14, from: 0 }),
      ...(hour < 2 && { hpa: 1015 }),
      ...(hour < 2.5 && { volts: 12.7 }),
    }),
    ['depth', 'heading', 'true wind', 'pressure', 'battery voltage'].map(
      (what) => `caution: No longer measured: ${what}`,
    ),
  ],
  [
    'a compass beside a telephone',
    (hour) => ({ ...quiet, heading: hour < 1 ? 90 : 40 }),
    ['warning: Heading/COG divergence: 55° — strong current or leeway'],
  ],
  [
    'weed round the keel',
    (hour) => ({ ...quiet, stw: hour < 1 ? 6 : 3 }),
    ['info: Speed 3.6 kts vs 7.0 kts expected. Consider sail trim or course adjustment.'],
  ],
  [
    'a hard beat',
    () => ({ ...quiet, wind: 27, from: 50 }),
    [
      'warning: Strong wind close-hauled. Consider bearing away 15-20° to reduce strain and improve VMG.',
      'caution: Wind 27 kts. Consider reefing if not already done.',
    ],
  ],
  [
    'a server that falls silent',
    (hour) => (hour < 1 ? quiet : {}),
    [
      'caution: Instrument data stale: last update 4 min ago',
      'warning: Instrument data stale: last update 7 min ago',
    ],
  ],
])('%s is told once, and again when it is worse', (_, says, expected) => {
  // The whole list is compared, so a repetition, another finding or a different order within the
  // four hours fails as well.
  expect(play(4, says).told).toEqual(expected);
});

test('a trade wind that crosses 20 knots every few hours is told once a day, each gale again', () => {
  // The wind is 23 knots in hours 4 to 8, 33 in hours 12 to 16 and 20 to 24, and 17 between them.
  // Four hours of 17 knots thus suffice to make the second gale news. From 330° it blows 120° off
  // the bow, far from close-hauled.
  const { told } = play(24, (hour) => ({
    ...quiet,
    wind: hour % 8 < 4 ? 17 : hour < 12 ? 23 : 33,
    from: 330,
  }));
  expect(told).toEqual([
    'caution: Wind 23 kts. Consider reefing if not already done.',
    'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.',
    'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.',
  ]);
});

test('a gale is news again after two days of a fresh breeze', () => {
  // For 48 hours the wind stays at 24 knots, enough for a caution. None is expected after the
  // gale, yet that breeze must not keep the second gale from being told.
  const { told } = play(56, (hour) => ({ ...quiet, wind: hour < 4 || hour > 52 ? 34 : 24, from: 330 }));
  const gale = 'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.';
  expect(told).toEqual([gale, gale]);
});

test.each([
  { why: 'steady in high latitudes', lat: 58, hpa: () => 992, severity: 'info' },
  { why: 'rising fast behind a low', lat: 58, hpa: (hour: number) => 980 + 2 * hour, severity: 'caution' },
  { why: 'steady in the tropics', lat: -15, hpa: () => 1001, severity: 'caution' },
])('a low pressure, $why, is $severity', ({ lat, hpa, severity }) => {
  const position = { lat, lng: -5 };
  // The latitude replaces the default of 48. The rising pressure has reached 988 hPa by the end.
  const { judgement } = play(4, (hour) => ({ ...quiet, hpa: hpa(hour) }), { position });
  // `toMatchObject` also compares the length of the array: there must be no second finding, not
  // even for the fast rise.
  expect(judgement.findings).toMatchObject([{ about: 'lowPressure', severity }]);
});

test('a masthead that broke off is a caution for half a day, and named for weeks', () => {
  const { wind, from, ...others } = quiet;
  // The wind is measured for an hour first, so that it is lost and not merely absent. Six hours
  // thus hold five of silence, and fourteen hold thirteen, which is past the half day.
  const after = (hours: number) => play(hours, (hour) => (hour < 1 ? quiet : others)).judgement;
  expect(after(6).findings).toMatchObject([{ about: 'lost wind', severity: 'caution' }]);
  expect(after(14)).toMatchObject({ findings: [{ about: 'lost wind', severity: 'info' }], nominal: null });
});

test('instruments that fell silent stay a warning all night', () => {
  const { judgement } = play(9, (hour) => (hour < 1 ? quiet : {}));
  // One finding stands for all the silent sensors, after eight hours without data.
  expect(judgement.findings).toMatchObject([{ about: 'signalk_server', severity: 'warning' }]);
});

test('without wind and pressure nothing is called nominal', () => {
  // `from` stays among the others: a direction without a speed still leaves the true wind
  // unmeasured.
  const { hpa, wind, ...others } = quiet;
  const { told, judgement } = play(2, (hour) => (hour < 1 ? quiet : others));
  expect(told).toEqual(['caution: No longer measured: true wind', 'caution: No longer measured: pressure']);
  expect(judgement.nominal).toBeNull();
  expect(lookUp(judgement.unknown ?? '', 'fr')).toBe(
    'Non mesuré : vent réel, pression. Rien ne permet de dire que tout va bien.',
  );
  // Here the missing sensors have never spoken, so none was lost. An apparent wind doesn't stand
  // in for the true one. `read` covers each check of the half hour, not just the last.
  for (const says of [{}, { ...others, hpa }, { ...others, wind }, { ...others, hpa, apparent: 12 }])
    expect([...play(0.5, () => says).read].join()).not.toMatch(/nominal/);
});
