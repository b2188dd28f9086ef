import { describe, expect, test } from 'vitest';
import { applySignalKDelta } from './applySignalKDelta';
import { type BoatReadings, emptySignalKSnapshot } from './instrumentSnapshot';
import { isUnderEngine } from './isUnderEngine';

type Said = readonly [path: string, value: unknown];

const withSaid = (readings: BoatReadings, ...said: Said[]) =>
  applySignalKDelta(
    readings,
    {
      updates: [
        { timestamp: '2026-06-12T10:00:00Z', values: said.map(([path, value]) => ({ path, value })) },
      ],
    },
    1000,
  );
const heard = (...said: Said[]) => said.reduce((all, one) => withSaid(all, one), emptySignalKSnapshot());

const KEEL = 'environment.depth.belowKeel';
const TRANSDUCER = 'environment.depth.belowTransducer';

test.each<{ why: string; said: Said[]; depth: number | null }>([
  { why: 'the transducer stands in', said: [[TRANSDUCER, 4]], depth: 4 },
  { why: 'the transducer goes on', said: [[TRANSDUCER, 4], [TRANSDUCER, 2.5]], depth: 2.5 }, // biome-ignore format: a row
  { why: 'the keel wins', said: [[TRANSDUCER, 4], [KEEL, 3.2]], depth: 3.2 }, // biome-ignore format: a row
  { why: 'the keel stays', said: [[KEEL, 3.2], [TRANSDUCER, 4]], depth: 3.2 }, // biome-ignore format: a row
  { why: 'a lost bottom is unknown', said: [[KEEL, 3.2], [KEEL, null]], depth: null }, // biome-ignore format: a row
])('depth: $why', ({ said, depth }) => expect(heard(...said).environment.depth).toBe(depth));

test.each<{ said: Said[]; runs: boolean }>([
  { said: [['propulsion.main.state', 'started']], runs: true },
  { said: [['propulsion.main.state', 'stopped'], ['propulsion.main.revolutions', 0]], runs: false }, // biome-ignore format: a row
  { said: [['propulsion.port.revolutions', 25]], runs: true },
  { said: [['propulsion.main.temperature', 350]], runs: false },
  { said: [], runs: false },
])('an engine runs after $said: $runs', ({ said, runs }) => {
  expect(isUnderEngine({ ...heard(...said), connected: true }, 2000)).toBe(runs);
});

test('of two barometers one is heard, until it falls silent', () => {
  const path = 'environment.outside.pressure';
  const says: [minute: number, $source: string, value: number | null][] = [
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
  const shown = says.map(([minute, $source, value]) => {
    readings = applySignalKDelta(
      readings,
      { updates: [{ $source, values: [{ path, value }] }] },
      minute * 60_000,
    );
    return readings.environment.outsidePressure;
  });
  expect(shown).toEqual([101_500, 101_500, 101_480, 101_480, 101_080, 101_080, null, 101_500]);
});

test('every reading finds its place, and only of its own kind', () => {
  const { navigation, environment, steering, batteries, tanks } = heard(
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

describe('a group stays the same record', () => {
  const before = heard(['navigation.speedOverGround', 3], ['environment.wind.speedTrue', 7]);

  test('while another one changes, or its own values come again', () => {
    const now = withSaid(before, ['environment.wind.speedTrue', 8], ['navigation.speedOverGround', 3]);
    expect(now.navigation).toBe(before.navigation);
    expect(now.environment.wind).not.toBe(before.environment.wind);
  });

  test('and a message without values changes nothing at all', () => {
    const empty = { updates: [{ timestamp: '2026-06-12T11:00:00Z', values: [] }, { timestamp: 'later' }] };
    expect(applySignalKDelta(before, empty)).toBe(before);
    expect(withSaid(before, ['notifications.mob', {}])).toMatchObject({
      lastUpdate: '2026-06-12T10:00:00Z',
      navigation: before.navigation,
    });
  });
});

test('the last word of a sensor that fell silent never hides a newer one', () => {
  const live = withSaid(emptySignalKSnapshot(), ['navigation.speedOverGround', 3]);
  const old = { updates: [{ values: [{ path: 'navigation.speedOverGround', value: 0 }] }] };
  expect(applySignalKDelta(live, old, 2000, () => 500).navigation.speedOverGround).toBe(3);
  expect(applySignalKDelta(live, old, 500).navigation.speedOverGround).toBe(0); // the clock was set back
});

const at = (latitude: number) => ['navigation.position', { latitude, longitude: 5 }] as const;
const QUALITY = 'navigation.gnss.methodQuality';
type Heard = [second: number, source: string, ...said: Said[]];

/** What the boat's position is, and of which second, after all that its receivers have told. */
function receive(...heard: Heard[]) {
  const { navigation, seenAt } = heard.reduce((readings, [second, $source, ...said]) => {
    const values = said.map(([path, value]) => ({ path, value }));
    return applySignalKDelta(readings, { updates: [{ $source, values }] }, 1000 * second);
  }, emptySignalKSnapshot());
  return [navigation.position?.latitude, (seenAt['navigation.position'] ?? Number.NaN) / 1000];
}

const NO_FIX = ['no GPS', 'no GNSS', 'Error', 'Estimated (DR) mode', 'Manual input', 'Simulate mode'];
const fix = [QUALITY, 'GNSS Fix'] as const;
const lost = [QUALITY, 'no GPS'] as const;
const oneOfTwo = [QUALITY, { GPS: 'No Valid Fix', GLONASS: 'Autonomous' }] as const;
const noneOfTwo = [QUALITY, { GPS: 'No Valid Fix', GLONASS: 'No Valid Fix' }] as const;

test.each<{ why: string; heard: Heard[]; last: [number | undefined, number] }>([
  ...NO_FIX.map((word) => ({
    why: `says “${word}”`,
    heard: [
      [1, 'gps', at(43), fix],
      [2, 'gps', at(44), [QUALITY, word]],
      [3, 'gps', at(44)],
    ] as Heard[],
    last: [43, 1] as [number, number],
  })),
  {
    why: 'has one system left',
    heard: [
      [1, 'gps', at(43), fix],
      [2, 'gps', at(44), oneOfTwo],
    ],
    last: [44, 2],
  },
  {
    why: 'has lost both systems',
    heard: [
      [1, 'gps', at(43), fix],
      [2, 'gps', at(44), noneOfTwo],
    ],
    last: [43, 1],
  },
  {
    why: 'tells its quality after its place',
    heard: [
      [1, 'gps', at(43), fix],
      [2, 'gps', at(44)],
      [2, 'gps', lost],
    ],
    last: [43, 1],
  },
  {
    why: 'had lost them before the program began',
    heard: [
      [1, 'gps', at(43)],
      [1, 'gps', lost],
    ],
    last: [undefined, Number.NaN],
  },
  {
    why: 'has them again',
    heard: [
      [1, 'gps', at(43), lost],
      [2, 'gps', at(44), fix],
      [3, 'gps', at(45)],
    ],
    last: [45, 3],
  },
  {
    why: 'stops renewing its quality',
    heard: [
      [1, 'gps', at(43), fix],
      [20, 'gps', at(44)],
      [32, 'gps', at(44)],
    ],
    last: [43, 1],
  },
  {
    why: 'never tells a quality',
    heard: [
      [1, 'gps', at(43)],
      [99, 'gps', at(44)],
    ],
    last: [44, 99],
  },
  {
    why: 'has a sound one beside it',
    heard: [
      [1, 'gps', at(43), lost],
      [2, 'other', at(44)],
      [3, 'gps', at(43)],
    ],
    last: [44, 2],
  },
  {
    why: 'is suddenly 60 NM off',
    heard: [
      [1, 'gps', at(43)],
      [20, 'gps', at(43.001)],
      [21, 'gps', at(44)],
      [39, 'gps', at(44)],
    ],
    last: [43.001, 20],
  },
  {
    why: 'began with a wrong place',
    heard: [
      [1, 'gps', at(43)],
      [20, 'gps', at(43)],
      [21, 'gps', at(44)],
      [40, 'gps', at(44)],
    ],
    last: [44, 40],
  },
  {
    why: 'was in another sea for a while',
    heard: [
      [1, 'gps', at(43)],
      [120, 'gps', at(43)],
      [121, 'gps', at(-20)],
      [200, 'gps', at(-20)],
      [201, 'gps', at(43.003)],
    ],
    last: [43.003, 201],
  },
  {
    why: 'was believed in another sea, and comes back',
    heard: [
      [1, 'gps', at(43)],
      [300, 'gps', at(43)],
      [301, 'gps', at(-20)],
      [500, 'gps', at(-20)],
      [900, 'gps', at(-20)],
      [901, 'gps', at(43.003)],
      [902, 'gps', at(-20)],
    ],
    last: [43.003, 901],
  },
  {
    why: 'says that nothing is available',
    heard: [
      [1, 'gps', at(43)],
      [2, 'gps', ['navigation.position', { latitude: 0, longitude: 0 }]],
      [3, 'gps', ['navigation.position', { latitude: 91, longitude: 181 }]],
    ],
    last: [43, 1],
  },
])('a receiver that $why leaves the last true place, with its time', ({ heard, last }) =>
  expect(receive(...heard)).toEqual(last),
);

test.each([
  { latitude: 91, longitude: 181 },
  { latitude: 0, longitude: 0 },
  { latitude: -20, longitude: 5 },
  null,
])('of a receiver that says to be at %o the speed counts no more than the place', (place) => {
  const say = (readings: BoatReadings, second: number, position: unknown, speed: number) => {
    const values = [
      { path: 'navigation.position', value: position },
      { path: 'navigation.speedOverGround', value: speed },
    ];
    return applySignalKDelta(readings, { updates: [{ $source: 'gps', values }] }, 1000 * second);
  };
  const here = { latitude: 43, longitude: 5 };
  const sailing = say(say(emptySignalKSnapshot(), 1, here, 3), 60, here, 3);
  const lost = say(sailing, 61, place, 0);
  expect(lost.navigation.speedOverGround).toBe(3);
  expect(say(lost, 62, here, 2).navigation.speedOverGround).toBe(2);
});

test('speed and course go with the place: a receiver without satellites says 0 kn', () => {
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

test('what no sensor can have measured is unknown', () => {
  const { environment } = heard(
    ['environment.outside.pressure', 101_300],
    ['environment.outside.pressure', -999_900],
    ['environment.wind.speedTrue', 655.35],
  );
  expect(environment).toMatchObject({ outsidePressure: null, wind: { speedTrue: null } });
});
