import { describe, expect, test } from 'vitest';
import { applySignalKDelta } from './applySignalKDelta';
import { type BoatReadings, emptySignalKSnapshot } from './instrumentSnapshot';
import { isUnderEngine } from './isUnderEngine';

type PathValue = readonly [path: string, value: unknown];

/** The readings after one message with these values. */
const withValues = (readings: BoatReadings, ...values: PathValue[]) =>
  applySignalKDelta(
    readings,
    {
      updates: [
        { timestamp: '2026-06-12T10:00:00Z', values: values.map(([path, value]) => ({ path, value })) },
      ],
    },
    1000,
  );
/** The readings after a message for each value. */
const readingsAfter = (...values: PathValue[]) =>
  values.reduce((readings, value) => withValues(readings, value), emptySignalKSnapshot());

const KEEL = 'environment.depth.belowKeel';
const TRANSDUCER = 'environment.depth.belowTransducer';

test.each<{ which: string; values: PathValue[]; depth: number | null }>([
  { which: 'the one below the transducer if there is no other', values: [[TRANSDUCER, 4]], depth: 4 },
  { which: 'the newest one', values: [[TRANSDUCER, 4], [TRANSDUCER, 2.5]], depth: 2.5 }, // biome-ignore format: a row
  { which: 'the one below the keel if there is one', values: [[TRANSDUCER, 4], [KEEL, 3.2]], depth: 3.2 }, // biome-ignore format: a row
  { which: 'the one below the keel, even if the other is newer', values: [[KEEL, 3.2], [TRANSDUCER, 4]], depth: 3.2 }, // biome-ignore format: a row
  { which: 'unknown if the sounder has no echo', values: [[KEEL, 3.2], [KEEL, null]], depth: null }, // biome-ignore format: a row
])('the depth is $which', ({ values, depth }) =>
  expect(readingsAfter(...values).environment.depth).toBe(depth),
);

test.each<{ reported: string; values: PathValue[]; runs: boolean }>([
  { reported: 'the state "started"', values: [['propulsion.main.state', 'started']], runs: true },
  { reported: 'the state "stopped"', values: [['propulsion.main.state', 'stopped'], ['propulsion.main.revolutions', 0]], runs: false }, // biome-ignore format: a row
  { reported: 'revolutions', values: [['propulsion.port.revolutions', 25]], runs: true },
  { reported: 'only a temperature', values: [['propulsion.main.temperature', 350]], runs: false },
  { reported: 'nothing', values: [], runs: false },
])('`isUnderEngine` is $runs if the engine reports $reported', ({ values, runs }) => {
  expect(isUnderEngine({ ...readingsAfter(...values), connected: true }, 2000)).toBe(runs);
});

test('of two barometers, one is used until it reports null, or nothing for ten minutes', () => {
  const path = 'environment.outside.pressure';
  const reports: [minute: number, $source: string, value: number | null][] = [
    [0, 'mast', 101_500],
    [1, 'cabin', 101_100],
    [2, 'mast', 101_480],
    [11, 'cabin', 101_100],
    [13, 'cabin', 101_080],
    [14, 'mast', 101_500],
    [15, 'cabin', null],
    [16, 'mast', 101_500],
  ];
  let readings = emptySignalKSnapshot();
  const pressures = reports.map(([minute, $source, value]) => {
    readings = applySignalKDelta(
      readings,
      { updates: [{ $source, values: [{ path, value }] }] },
      minute * 60_000,
    );
    return readings.environment.outsidePressure;
  });
  expect(pressures).toEqual([101_500, 101_500, 101_480, 101_480, 101_080, 101_080, null, 101_500]);
});

test('every value is stored in its field, and ignored when its type is wrong', () => {
  const { navigation, environment, steering, batteries, tanks } = readingsAfter(
    ['navigation.courseOverGroundTrue', 1.5],
    ['navigation.courseOverGroundMagnetic', 9],
    ['navigation.position', { latitude: 43, longitude: 5, altitude: 2 }],
    ['navigation.position', { latitude: null, longitude: 5 }],
    ['navigation.headingTrue', '2'],
    ['navigation.attitude', { roll: -0.2, pitch: 0.1 }],
    ['environment.wind.angleTrueWater', -0.5],
    ['steering.autopilot.state', 'auto'],
    ['electrical.batteries.house.capacity.stateOfCharge', 0.8],
    ['electrical.batteries.house.temperature', 290],
    ['electrical.batteries.start', 12],
    ['electrical.batteries.house.name', 'Service'],
    ['tanks.fuel.0.currentLevel', 0.5],
    ['tanks.fuel.0.capacity', 0.3],
  );
  expect(navigation).toMatchObject({
    courseOverGround: 1.5,
    position: { latitude: 43, longitude: 5 },
    headingTrue: null,
    heel: -0.2,
  });
  expect(environment.wind.angleTrue).toBe(-0.5);
  expect(steering.autopilotState).toBe('auto');
  expect(batteries).toEqual([
    { id: 'house', name: 'Service', voltage: null, current: null, stateOfCharge: 0.8 },
  ]);
  expect(tanks).toEqual([{ id: 'fuel.0', type: 'fuel', currentLevel: 0.5, capacity: 0.3 }]);
});

describe('unchanged readings stay the same object', () => {
  const before = readingsAfter(['navigation.speedOverGround', 3], ['environment.wind.speedTrue', 7]);

  test('when only the wind changes, and the same speed arrives again', () => {
    const now = withValues(before, ['environment.wind.speedTrue', 8], ['navigation.speedOverGround', 3]);
    expect(now.navigation).toBe(before.navigation);
    expect(now.environment.wind).not.toBe(before.environment.wind);
  });

  test('after a message without values', () => {
    const empty = { updates: [{ timestamp: '2026-06-12T11:00:00Z', values: [] }, { timestamp: 'later' }] };
    expect(applySignalKDelta(before, empty)).toBe(before);
    expect(withValues(before, ['notifications.mob', {}])).toMatchObject({
      lastUpdate: '2026-06-12T10:00:00Z',
      navigation: before.navigation,
    });
  });
});

test('the stored value of a silent sensor does not replace a newer one', () => {
  const live = withValues(emptySignalKSnapshot(), ['navigation.speedOverGround', 3]);
  const old = { updates: [{ values: [{ path: 'navigation.speedOverGround', value: 0 }] }] };
  expect(applySignalKDelta(live, old, 2000, () => 500).navigation.speedOverGround).toBe(3);
  expect(applySignalKDelta(live, old, 500).navigation.speedOverGround).toBe(0); // the clock was set back
});

const position = (latitude: number) => ['navigation.position', { latitude, longitude: 5 }] as const;
const QUALITY = 'navigation.gnss.methodQuality';
type Report = [second: number, source: string, ...values: PathValue[]];

/** The latitude of the boat's position, and the second when it was measured, after some reports of its receivers. */
function positionAfter(...reports: Report[]) {
  const { navigation, seenAt } = reports.reduce((readings, [second, $source, ...pathValues]) => {
    const values = pathValues.map(([path, value]) => ({ path, value }));
    return applySignalKDelta(readings, { updates: [{ $source, values }] }, 1000 * second);
  }, emptySignalKSnapshot());
  return [navigation.position?.latitude, (seenAt['navigation.position'] ?? Number.NaN) / 1000];
}

const NO_FIX = ['no GPS', 'no GNSS', 'Error', 'Estimated (DR) mode', 'Manual input', 'Simulate mode'];
const fix = [QUALITY, 'GNSS Fix'] as const;
const lost = [QUALITY, 'no GPS'] as const;
const oneOfTwo = [QUALITY, { GPS: 'No Valid Fix', GLONASS: 'Autonomous' }] as const;
const noneOfTwo = [QUALITY, { GPS: 'No Valid Fix', GLONASS: 'No Valid Fix' }] as const;

test.each<{ which: string; reports: Report[]; last: [number | undefined, number] }>([
  ...NO_FIX.map((quality) => ({
    which: `reports the quality “${quality}”`,
    reports: [
      [1, 'gps', position(43), fix],
      [2, 'gps', position(44), [QUALITY, quality]],
      [3, 'gps', position(44)],
    ] as Report[],
    last: [43, 1] as [number, number],
  })),
  {
    which: 'has a fix from one of two satellite systems',
    reports: [
      [1, 'gps', position(43), fix],
      [2, 'gps', position(44), oneOfTwo],
    ],
    last: [44, 2],
  },
  {
    which: 'has lost both satellite systems',
    reports: [
      [1, 'gps', position(43), fix],
      [2, 'gps', position(44), noneOfTwo],
    ],
    last: [43, 1],
  },
  {
    which: 'reports the lost fix after its position',
    reports: [
      [1, 'gps', position(43), fix],
      [2, 'gps', position(44)],
      [2, 'gps', lost],
    ],
    last: [43, 1],
  },
  {
    which: 'had no fix when the program started',
    reports: [
      [1, 'gps', position(43)],
      [1, 'gps', lost],
    ],
    last: [undefined, Number.NaN],
  },
  {
    which: 'has regained its fix',
    reports: [
      [1, 'gps', position(43), lost],
      [2, 'gps', position(44), fix],
      [3, 'gps', position(45)],
    ],
    last: [45, 3],
  },
  {
    which: 'stops reporting its quality',
    reports: [
      [1, 'gps', position(43), fix],
      [20, 'gps', position(44)],
      [32, 'gps', position(44)], // after 30 s without a quality, the positions since the last one are withdrawn
    ],
    last: [43, 1],
  },
  {
    which: 'never reports a quality',
    reports: [
      [1, 'gps', position(43)],
      [99, 'gps', position(44)],
    ],
    last: [44, 99],
  },
  {
    which: 'has lost its fix while another one works',
    reports: [
      [1, 'gps', position(43), lost],
      [2, 'other', position(44)],
      [3, 'gps', position(43)],
    ],
    last: [44, 2],
  },
  {
    which: 'suddenly reports a position 60 NM away',
    reports: [
      [1, 'gps', position(43)],
      [20, 'gps', position(43.001)],
      [21, 'gps', position(44)],
      [39, 'gps', position(44)], // reported for 18 s, the earlier position for 19 s
    ],
    last: [43.001, 20],
  },
  {
    which: 'began with a wrong position',
    reports: [
      [1, 'gps', position(43)],
      [20, 'gps', position(43)],
      [21, 'gps', position(44)],
      [40, 'gps', position(44)], // accepted, because it has been reported for as long as the earlier one
    ],
    last: [44, 40],
  },
  {
    which: 'reported a position in another sea for a while',
    reports: [
      [1, 'gps', position(43)],
      [120, 'gps', position(43)],
      [121, 'gps', position(-20)],
      [200, 'gps', position(-20)],
      [201, 'gps', position(43.003)],
    ],
    last: [43.003, 201],
  },
  {
    which: 'leaps back after its position in another sea was accepted',
    reports: [
      [1, 'gps', position(43)],
      [300, 'gps', position(43)],
      [301, 'gps', position(-20)],
      [500, 'gps', position(-20)], // accepted, because it has been reported for more than three minutes
      [900, 'gps', position(-20)],
      [901, 'gps', position(43.003)],
      [902, 'gps', position(-20)],
    ],
    last: [43.003, 901],
  },
  {
    which: 'sends the codes for "not available"',
    reports: [
      [1, 'gps', position(43)],
      [2, 'gps', ['navigation.position', { latitude: 0, longitude: 0 }]],
      [3, 'gps', ['navigation.position', { latitude: 91, longitude: 181 }]],
    ],
    last: [43, 1],
  },
])('a receiver that $which leaves the position and its time at $last', ({ reports, last }) =>
  expect(positionAfter(...reports)).toEqual(last),
);

test.each([
  { latitude: 91, longitude: 181 },
  { latitude: 0, longitude: 0 },
  { latitude: -20, longitude: 5 },
  null,
])('the speed of a receiver with the implausible position %o is ignored, too', (implausible) => {
  const report = (readings: BoatReadings, second: number, position: unknown, speed: number) => {
    const values = [
      { path: 'navigation.position', value: position },
      { path: 'navigation.speedOverGround', value: speed },
    ];
    return applySignalKDelta(readings, { updates: [{ $source: 'gps', values }] }, 1000 * second);
  };
  const truePosition = { latitude: 43, longitude: 5 };
  const earlier = { latitude: 42.999, longitude: 5 };
  const sailing = report(report(emptySignalKSnapshot(), 1, earlier, 3), 60, truePosition, 3);
  const lost = report(sailing, 61, implausible, 0);
  expect(lost.navigation.speedOverGround).toBe(3);
  expect(report(lost, 62, truePosition, 2).navigation.speedOverGround).toBe(2);
});

test('the speed of a receiver without a fix is ignored: it reports 0 kn', () => {
  const speed = (value: number, $source: string, quality: string) => ({
    updates: [
      {
        $source,
        values: [
          { path: 'navigation.speedOverGround', value },
          { path: QUALITY, value: quality },
        ],
      },
    ],
  });
  const sailing = applySignalKDelta(emptySignalKSnapshot(), speed(3, 'gps', 'GNSS Fix'), 1000);
  expect(applySignalKDelta(sailing, speed(0, 'gps', 'no GPS'), 2000).navigation.speedOverGround).toBe(3);
});

test('a value outside the possible range counts as unknown', () => {
  const { environment } = readingsAfter(
    ['environment.outside.pressure', 101_300],
    ['environment.outside.pressure', -999_900],
    ['environment.wind.speedTrue', 655.35],
  );
  expect(environment).toMatchObject({ outsidePressure: null, wind: { speedTrue: null } });
});
