/*
 * Feeds made-up instrument readings through the copilot's rules and checks what the sailor would
 * be told over hours or days. A test gives its readings as a function of the hour; simulate turns
 * them into one snapshot per look, carries the history, barometer and last-heard times from look
 * to look, and passes each judgement to a single NewsFilter. The clock is the loop's own variable,
 * so 56 hours run without waiting. Tests compare either the reported list, which builds up over
 * the run, or the judgement, which is that of the last look.
 */
import { expect, test } from 'vitest';
import { degToRad } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { lookUp } from '../../core/i18n/texts';
import { type PressureSample, withPressure } from '../../onboard/instruments/scales';
import { emptySignalKSnapshot, type InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { knotsToMs, paToHpa } from '../../onboard/signalk/units';
import { BUILTIN_POLARS } from '../../routing/polar/builtinPolars';
import { buildCopilotConditions, type Observations } from './conditions';
import { type InstrumentHistorySample, sampleOf, withSample } from './instrumentHistory';
import { NewsFilter } from './newsFilter';
import { type Judgement, ruleBasedAdvice } from './ruleBasedAdvice';
import { type LastHeard, updateLastHeard } from './silentSensors';

/**
 * The clock of each simulation counts from here, so results don't depend on when the tests run.
 */
const START = Date.parse('2026-06-12T20:00Z');

/** What the instruments show, in knots, degrees, hectopascals, metres and volts. An absent value means a silent sensor. */
interface Readings {
  wind?: number;
  /**
   * The direction the wind comes from. It may be negative: the gust test gives -25 to 25 degrees
   * around north.
   */
  from?: number;
  /**
   * A speed in knots, not an angle.
   */
  apparent?: number;
  hpa?: number;
  heading?: number;
  cog?: number;
  sog?: number;
  stw?: number;
  /**
   * Goes to the path for the depth below the keel, without conversion.
   */
  depth?: number;
  volts?: number;
  /**
   * A fraction, not a percentage: 0.2 is reported as 20%. It has no effect without volts, because
   * the battery is then left out.
   */
  charge?: number;
  engine?: boolean;
}

/**
 * Changes the caller's seenAt besides returning the snapshot. The same object has to be passed at
 * each look, so that a sensor that falls silent keeps the time of its last value.
 */
function snapshotOf(readings: Readings, now: number, seenAt: Record<string, number>): InstrumentSnapshot {
  const empty = emptySignalKSnapshot();
  // Only undefined means silent: a speed of 0 is a real value and renews the time. For a silent
  // sensor the old time stays in seenAt, and so its age grows with each look.
  const sensorValue = <T>(path: string, value: T | undefined): T | null => {
    if (value === undefined) return null;
    seenAt[path] = now;
    return value;
  };
  // An absent value skips the conversion, which would make NaN of it; sensorValue would take NaN
  // for a measurement.
  const knots = (path: string, value?: number) =>
    sensorValue(path, value === undefined ? value : knotsToMs(value));
  const angle = (path: string, value?: number) =>
    sensorValue(path, value === undefined ? value : degToRad(value));
  const voltage = sensorValue('electrical.batteries.house.voltage', readings.volts);
  const stateOfCharge = sensorValue('electrical.batteries.house.capacity.stateOfCharge', readings.charge);
  // The copy of seenAt has to stay last. Properties are evaluated in order, and the calls above it
  // still write their times; copied earlier, it would lack those of this look. It is a copy
  // because later looks change the shared object.
  return {
    ...empty,
    connected: true,
    navigation: {
      ...empty.navigation,
      headingTrue: angle('navigation.headingTrue', readings.heading),
      courseOverGround: angle('navigation.courseOverGroundTrue', readings.cog),
      speedOverGround: knots('navigation.speedOverGround', readings.sog),
      speedThroughWater: knots('navigation.speedThroughWater', readings.stw),
    },
    environment: {
      ...empty.environment,
      depth: sensorValue('environment.depth.belowKeel', readings.depth),
      outsidePressure: sensorValue(
        'environment.outside.pressure',
        readings.hpa === undefined ? readings.hpa : 100 * readings.hpa,
      ),
      wind: {
        ...empty.environment.wind,
        speedTrue: knots('environment.wind.speedTrue', readings.wind),
        directionTrue: angle('environment.wind.directionTrue', readings.from),
        speedApparent: knots('environment.wind.speedApparent', readings.apparent),
      },
    },
    batteries:
      voltage === null ? [] : [{ id: 'house', name: 'House', voltage, current: null, stateOfCharge }],
    engines: readings.engine ? [{ id: '0', state: 'started', revolutions: null }] : [],
    seenAt: { ...seenAt },
  };
}

interface Simulation {
  /** The reported findings as "severity: text", in order. */
  reported: string[];
  /**
   * The judgement of the last look only; earlier ones are overwritten.
   */
  judgement: Judgement;
  /** All texts that the panel has shown. */
  shownTexts: Set<string>;
}

/**
 * Simulates hours at sea, in which the copilot checks the instruments every ten seconds and warns, as in the program. `readings`
 * gives the instruments for each hour.
 */
function simulate(
  hours: number,
  readings: (hour: number) => Readings,
  changes: Partial<Observations> = {},
): Simulation {
  let history: readonly InstrumentHistorySample[] = [];
  let barometer: readonly PressureSample[] = [];
  const seenAt: Record<string, number> = {};
  let lastHeard: LastHeard = {};
  // One filter for the whole run, since it has to remember what it has already let through. A new
  // one at each look would report a lasting finding again and again.
  const newsFilter = new NewsFilter();
  const simulation: Simulation = {
    reported: [],
    judgement: { findings: [], doubt: null, nominal: null },
    shownTexts: new Set(),
  };
  // Looks fall on 5, 15, 25 seconds and so on, 360 in an hour. The offset keeps them off the full
  // hour, so that a condition such as "hour < 1" changes between two looks and never exactly on
  // one.
  for (let now = START + 5000; now <= START + hours * HOUR_MS; now += 10_000) {
    const hour = (now - START) / HOUR_MS;
    const data = snapshotOf(readings(hour), now, seenAt);
    const { outsidePressure } = data.environment;
    // A silent barometer adds no sample, so the series simply ends at its last reading.
    if (outsidePressure !== null) barometer = withPressure(barometer, outsidePressure, now);
    history = withSample(history, sampleOf(data, now));
    // Has to follow withSample, because updateLastHeard reads the newest sample of the history.
    lastHeard = updateLastHeard(lastHeard, history);
    // The changes come last, so a test can replace any of these values, and they hold for the
    // whole run. If no sensor has ever sent a value, seenAt is empty and lastValueAt becomes
    // -Infinity.
    const observed: Observations = {
      now,
      history,
      lastHeard,
      lastValueAt: Math.max(...Object.values(seenAt)),
      entry: null,
      destination: null,
      ahead: null,
      barometer: barometer.map(({ timeMs: at, pascal }) => ({ at, hpa: paToHpa(pascal) })),
      position: { lat: 48, lng: -5 },
      polar: BUILTIN_POLARS[0] ?? null,
      isAlarmed: false,
      keelM: 1.5,
      ...changes,
    };
    simulation.judgement = ruleBasedAdvice(observed, buildCopilotConditions(observed));
    const { findings, doubt, nominal } = simulation.judgement;
    // Doubts and "nominal" texts are collected as well as findings, at each look, so a test can
    // also rule out a text that was shown only briefly.
    for (const text of [...findings.map(({ text }) => text), doubt ?? '', nominal ?? ''])
      simulation.shownTexts.add(lookUp(text, 'en'));
    // The filter is called at each look, even without findings, because it judges by the time that
    // passes between calls.
    for (const { severity, text } of newsFilter.newFindings(findings, now))
      simulation.reported.push(`${severity}: ${lookUp(text, 'en')}`);
  }
  return simulation;
}

/** Returns a random number generator from -1 to 1 that gives the same numbers in each run. */
function noise(seed: number) {
  let state = seed;
  return () => {
    // The remainder stays below 2^31, so the result is at least -1 and below 1. Seed 1 gives
    // 1103527590, which divided by 2^30 is about 1.028, so the first number is about 0.028.
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return state / 2 ** 30 - 1;
  };
}

/**
 * Wind from north and heading east: the wind is abeam. Wind speed and pressure are missing here,
 * so each user has to add them, or they count as silent.
 */
const reaching = { heading: 90, cog: 95, sog: 6, stw: 6, from: 0, depth: 300, volts: 12.7 };

test.each([1, 2, 3, 4, 5])(
  'gusts in a steady wind and a barometer with whole hPa cause no finding (random seed %i)',
  (seed) => {
    const randomValue = noise(seed);
    // At the start the pressure lies between 1013.2 and 1013.8 hPa, so rounding makes it jump
    // between 1013 and 1014 from look to look. Such jumps must not pass for a trend.
    const { reported, judgement } = simulate(2, (hour) => ({
      ...reaching,
      wind: 15 + 7 * randomValue(),
      from: 25 * randomValue(),
      heading: 90 + 8 * randomValue(),
      cog: 95 + 15 * randomValue(),
      hpa: Math.round(1013.5 - 0.4 * hour + 0.3 * randomValue()),
    }));
    expect(reported).toEqual([]);
    expect(judgement.nominal).not.toBeNull();
  },
);

test.each([0, 0.1, 0.25, 0.4, 0.5, 0.6, 0.75, 0.9])(
  'a fall of 4 hPa in three hours is reported once, whatever the rounding of the first reading (1014 + %d hPa)',
  (phase) => {
    // Level for an hour, then 4 hPa down in three hours, then level again. With a phase of 0.5 it
    // goes from 1015 to 1011, with 0.25 from 1014 to 1010: the rounded fall is 4 hPa each time,
    // but its steps come at other moments.
    const falling = (hour: number) => Math.round(1014 + phase - (4 / 3) * Math.min(3, Math.max(0, hour - 1)));
    const { reported } = simulate(6, (hour) => ({ ...reaching, wind: 14, hpa: falling(hour) }));
    expect(reported).toEqual([
      'warning: Rapid pressure drop detected (-4.0 hPa). Weather deterioration possible. Consider seeking shelter.',
    ]);
  },
);

/** Pressure in the tropics, which rises and falls twice a day. */
const tropicalHpa = (hour: number) => Math.round(1012.5 + 1.6 * Math.cos((2 * Math.PI * (hour - 10)) / 12));
const quiet = { ...reaching, wind: 14, hpa: 1015 };
/**
 * The wind comes from 90 degrees, the same as the heading, so the boat lies bow to the wind.
 */
const atAnchor = { ...quiet, sog: 0.2, stw: 0, from: 90, depth: 6 };
/**
 * Removes the key altogether, since an absent depth is what makes the sounder silent.
 */
const { depth: _, ...offSoundings } = quiet;
/**
 * Shared by the two anchor rows below, so the numbers of the second depend on whether the first
 * has run before it.
 */
const randomValue = noise(7);

// Short disturbances are sized in looks: the windlass pulls the voltage down for 72 seconds, which
// is seven looks, and the fish is there for 18 seconds, which is two.
test.each<[string, number, (hour: number) => Readings]>([
  [
    'the daily variation of the pressure in the tropics',
    48,
    (hour) => ({ ...quiet, hpa: tropicalHpa(hour) }),
  ],
  ['a current of three knots against the boat', 2, () => ({ ...quiet, sog: 3 })],
  [
    'the voltage drop when the engine stops charging',
    3,
    (hour) => ({ ...quiet, volts: hour < 1 ? 14.2 : 12.8 }),
  ],
  [
    'the voltage drop while a windlass runs',
    2,
    (hour) => ({ ...quiet, volts: hour % 0.5 < 0.02 ? 11.2 : 12.7 }),
  ],
  ['the echo of a fish', 2, (hour) => ({ ...quiet, depth: hour % 0.3 < 0.005 ? 4 : 80 })],
  [
    'a boat that tacks every twenty minutes',
    3,
    (hour) => {
      // With the wind from north, 48 and 312 degrees are the same angle to it on either side.
      const heading = Math.floor(3 * hour) % 2 ? 48 : 312;
      // The first 24 seconds of each twenty minutes, so two looks, at which the course points into
      // the wind and the speed drops.
      const isTurning = (3 * hour) % 1 < 0.02;
      return { ...quiet, heading, cog: isTurning ? 0 : heading, stw: isTurning ? 2 : 5 };
    },
  ],
  [
    'strong wind at anchor, where the boat swings',
    3,
    () => ({
      ...atAnchor,
      wind: 27 + 2 * randomValue(),
      heading: 90 + 30 * randomValue(),
      cog: 180 + 170 * randomValue(),
    }),
  ],
  ['a calm at anchor', 3, () => ({ ...atAnchor, wind: 2 + randomValue(), from: 180 + 170 * randomValue() })],
  ['a boat that motors into the wind', 2, () => ({ ...quiet, wind: 18, from: 90, stw: 5, engine: true })],
  ['strong wind on a mooring in a current', 3, () => ({ ...atAnchor, stw: 3, wind: 27, from: 125 })],
  [
    'a sounder that finds no bottom',
    2,
    (hour) => (hour % 0.1 < 0.02 ? { ...quiet, depth: 3 } : offSoundings),
  ],
])('%s is not reported', (_, hours, readings) => {
  expect(simulate(hours, readings).reported).toEqual([]);
});

// The expected numbers follow from the looks. The water shoals by 200 m an hour, or 0.56 m a look:
// 725 seconds after the first hour it is 19.7 m deep, the first look below 20 m, and the 8.3 m are
// the loss of 150 seconds. The shoal that returns drops below 20 m at about 1.2 and 2.7 hours; the
// next time would be after the four hours.
test.each<[string, (hour: number) => Readings, string[]]>([
  [
    'a front',
    (hour) => ({ ...quiet, wind: hour < 2 ? 18 : 34, from: hour < 2 ? 310 : 20 }),
    [
      'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.',
      'warning: Wind shifted 70° in 30 min — veering',
    ],
  ],
  [
    'water that becomes shallow',
    (hour) => ({ ...quiet, depth: Math.max(8, 60 - 200 * Math.max(0, hour - 1)) }),
    ['caution: Depth shoaling: 19.7m (lost 8.3m)', 'warning: Depth shoaling: 9.7m (lost 8.3m)'],
  ],
  [
    'a battery that drains',
    (hour) => ({ ...quiet, volts: 12.8 - 0.4 * hour }),
    [
      'caution: Battery draining: House 12.2V (dropped 0.5V)',
      'warning: Battery draining: House 12.0V (dropped 0.8V)',
    ],
  ],
  [
    'a battery that drains slowly overnight',
    (hour) => ({ ...quiet, volts: 12.2 - 0.12 * hour }),
    ['warning: Battery nearly empty: House 12.0V'],
  ],
  [
    'a lithium battery, whose voltage stays high until it is empty',
    (hour) => ({ ...quiet, volts: 13, charge: 0.3 - 0.05 * hour }),
    ['warning: Battery nearly empty: House 20%'],
  ],
  [
    'a shoal an hour after the last one',
    (hour) => ({ ...quiet, depth: Math.max(16, 60 - 200 * Math.max(0, (hour % 1.5) - 1)) }),
    ['caution: Depth shoaling: 19.7m (lost 8.3m)', 'caution: Depth shoaling: 19.7m (lost 8.3m)'],
  ],
  [
    'a failure of one sensor after the other',
    (hour) => ({
      cog: 95,
      sog: 6,
      stw: 6,
      ...(hour < 0.5 && { depth: 6 }),
      ...(hour < 1 && { heading: 90 }),
      ...(hour < 1.5 && { wind: 14, from: 0 }),
      ...(hour < 2 && { hpa: 1015 }),
      ...(hour < 2.5 && { volts: 12.7 }),
    }),
    ['depth', 'heading', 'true wind', 'pressure', 'battery voltage'].map(
      (sensor) => `caution: No longer measured: ${sensor}`,
    ),
  ],
  [
    'a compass that a telephone disturbs',
    (hour) => ({ ...quiet, heading: hour < 1 ? 90 : 40 }),
    ['warning: Heading/COG divergence: 55° — strong current or leeway'],
  ],
  [
    'a loss of speed, as by weed on the keel',
    (hour) => ({ ...quiet, stw: hour < 1 ? 6 : 3 }),
    ['info: Speed 3.6 kts vs 7.0 kts expected. Consider sail trim or course adjustment.'], // a mean over minutes, which falls gradually
  ],
  [
    'a close-hauled course in strong wind',
    () => ({ ...quiet, wind: 27, from: 50 }),
    [
      'warning: Strong wind close-hauled. Consider reefing. Bearing away a little eases the boat.',
      'caution: Wind 27 kts. Consider reefing if not already done.',
    ],
  ],
  [
    'an instrument server that stops sending',
    (hour) => (hour < 1 ? quiet : {}),
    [
      'caution: Instrument data stale: last update 4 min ago',
      'warning: Instrument data stale: last update 7 min ago',
    ],
  ],
])('only new and worse findings are reported: %s', (_, readings, expected) => {
  // Compares the whole list, so an extra, missing or repeated report fails, and so does another
  // order.
  expect(simulate(4, readings).reported).toEqual(expected);
});

test('conditions aren’t called nominal while the route watch has a storm on the way', () => {
  const text = { text: ['Sat 13:00: Wind 50 kts', 'sam. 13:00 : Vent 50 kts'] } as const;
  // The route watch's "danger" comes out as a "warning".
  const { reported, judgement } = simulate(1, () => quiet, { ahead: { severity: 'danger', text } });
  expect(judgement.nominal).toBeNull();
  expect(reported).toEqual(['warning: On your way: Sat 13:00: Wind 50 kts']);
});

test.each<{ why: string; readings?: Readings; changes?: Partial<Observations>; doubt: RegExp | null }>([
  { why: 'an alarm is on', changes: { isAlarmed: true }, doubt: /An alarm is on/ },
  { why: 'there is little water under way', readings: { depth: 2.4 }, doubt: /Shallow water: 2\.4 m/ },
  { why: 'a boat at rest nearly touches', readings: { depth: 1.4, sog: 0, stw: 0 }, doubt: /Shallow/ },
  { why: 'a boat at rest lies in 2.4 m', readings: { depth: 2.4, sog: 0, stw: 0 }, doubt: null },
])('when $why, the doubt is $doubt, and only without one are conditions called nominal', (row) => {
  const { reported, judgement } = simulate(1, () => ({ ...quiet, ...row.readings }), row.changes);
  expect(reported).toEqual([]);
  // Checks both directions: "nominal" is missing if a doubt is expected, and present if none is.
  expect(judgement.nominal === null).toBe(row.doubt !== null);
  if (row.doubt) expect(lookUp(judgement.doubt ?? '', 'en')).toMatch(row.doubt);
});

test('conditions aren’t called nominal while the weather on the way is unknown', () => {
  const { reported, judgement } = simulate(1, () => quiet, { ahead: 'unknown' });
  expect(judgement.nominal).toBeNull();
  expect(lookUp(judgement.doubt ?? '', 'en')).toContain('the weather on your way is unknown');
  expect(reported).toEqual([]);
});

test('a trade wind that crosses 20 knots every few hours is reported once a day, but each gale is reported', () => {
  // The wind is 23 knots from hour 4 to 8, and 33 from 12 to 16 and again from 20. The four hours
  // between the gales are enough to make the second one news.
  const { reported } = simulate(24, (hour) => ({
    ...quiet,
    wind: hour % 8 < 4 ? 17 : hour < 12 ? 23 : 33,
    from: 330,
  }));
  expect(reported).toEqual([
    'caution: Wind 23 kts. Consider reefing if not already done.',
    'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.',
    'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.',
  ]);
});

test('a gale is reported again after two days of a strong breeze', () => {
  const { reported } = simulate(56, (hour) => ({
    ...quiet,
    wind: hour < 4 || hour > 52 ? 34 : 24,
    from: 330,
  }));
  // The 24 knots between the gales must not appear either: after a gale, a milder wind is no news.
  const gale = 'warning: Wind exceeds 30 kts. Consider heaving to or seeking shelter.';
  expect(reported).toEqual([gale, gale]);
});

test.each([
  { pressure: 'steady in high latitudes', lat: 58, hpa: () => 992, severity: 'info' },
  {
    pressure: 'rising fast behind a low',
    lat: 58,
    hpa: (hour: number) => 980 + 2 * hour,
    severity: 'caution',
  },
  { pressure: 'steady in the tropics', lat: -15, hpa: () => 1001, severity: 'caution' },
])('a low pressure that is $pressure has the severity $severity', ({ lat, hpa, severity }) => {
  const position = { lat, lng: -5 };
  const { judgement } = simulate(4, (hour) => ({ ...quiet, hpa: hpa(hour) }), { position });
  // An array has to match in length too, so low pressure must be the only finding left.
  expect(judgement.findings).toMatchObject([{ about: 'lowPressure', severity }]);
});

test('a lost wind sensor is a caution for half a day, then only information', () => {
  const { wind, from, ...others } = quiet;
  // The sensor falls silent after an hour, so the two runs end after 5 and 13 hours of silence.
  // Both are longer than the history reaches back, so the loss can only be known from lastHeard.
  const judgementAfter = (hours: number) => simulate(hours, (hour) => (hour < 1 ? quiet : others)).judgement;
  expect(judgementAfter(6).findings).toMatchObject([{ about: 'lost wind', severity: 'caution' }]);
  expect(judgementAfter(14)).toMatchObject({
    findings: [{ about: 'lost wind', severity: 'info' }],
    nominal: null,
  });
});

test('silent instruments stay a warning all night', () => {
  const { judgement } = simulate(9, (hour) => (hour < 1 ? quiet : {}));
  // Just one finding: the silent server must not also bring a list of lost sensors.
  expect(judgement.findings).toMatchObject([{ about: 'signalk_server', severity: 'warning' }]);
});

test('without measured wind and pressure, conditions are never called nominal', () => {
  // The wind direction stays in the others. Without a speed the wind still counts as lost, because
  // updateLastHeard goes by the speed.
  const { hpa, wind, ...others } = quiet;
  const { reported, judgement } = simulate(2, (hour) => (hour < 1 ? quiet : others));
  expect(reported).toEqual([
    'caution: No longer measured: true wind',
    'caution: No longer measured: pressure',
  ]);
  expect(judgement.nominal).toBeNull();
  expect(lookUp(judgement.doubt ?? '', 'fr')).toBe(
    'Non mesuré\u00a0: vent réel, pression. Rien ne permet de dire que tout va bien.',
  );
  // These sensors are silent from the start, so silentSensors reports no loss: it takes a sensor
  // that was never heard as heard just now. The word must still not appear at any look, not even
  // with pressure and apparent wind alone.
  for (const readings of [{}, { ...others, hpa }, { ...others, wind }, { ...others, hpa, apparent: 12 }])
    expect([...simulate(0.5, () => readings).shownTexts].join()).not.toMatch(/nominal/);
});
