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
