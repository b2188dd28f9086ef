/*
 * Simulates sensors that report one value once a second and checks whose reading ends up in the
 * snapshot. Each case runs from second 0, because the choice depends on which sensor was in use
 * before and on when each last moved. Only the final three seconds are compared, so a case can
 * place them across the moment at which the choice changes.
 */
import { expect, test } from 'vitest';
import { applySignalKDelta } from './applySignalKDelta';
import { emptySignalKSnapshot } from './instrumentSnapshot';

const WIND = 'environment.wind.speedApparent';
const LOG = 'navigation.speedThroughWater';
const HEADING = 'navigation.headingMagnetic';
const DEPTH = 'environment.depth.belowTransducer';

/** What a sensor sends in a second. Undefined if it is silent. */
type Sensor = (second: number) => number | null | undefined;

/** The reading in each second, when these sensors report once a second. Each has a `$source` of its own unless `cable` names one. */
function readingsOf(path: string, sensors: readonly Sensor[], seconds: number, cable?: string) {
  let readings = emptySignalKSnapshot();
  return Array.from({ length: seconds }, (_, second) => {
    // The order matters: the first compass is in use from second 0 and keeps its place while it
    // moves, although the second one shows 0.1 more.
    for (const [i, sensor] of sensors.entries()) {
      const value = sensor(second);
      // A silent sensor's last reading stays for 10 seconds: a compass last heard at second 20
      // still counts at 30 and gives way at 31.
      if (value === undefined) continue;
      // With a shared `$source`, a wheel at 0 is still kept apart from one that turns. So a lone
      // wind unit that drops to 0 at second 50 shows 1 until second 59, ten seconds after its last
      // 1.
      const update = { $source: cable ?? `sensor ${i}`, values: [{ path, value }] };
      readings = applySignalKDelta(readings, { updates: [update] }, 1000 * second);
    }
    const { navigation, environment } = readings;
    if (path === DEPTH) return environment.depth;
    if (path === WIND) return environment.wind.speedApparent;
    return path === LOG ? navigation.speedThroughWater : navigation.headingMagnetic;
  });
}

/**
 * Changes every second, and stays more than twice as high as a neighbour at 3 or 4, which marks
 * that one as turning hard.
 */
const gusty: Sensor = (second) => 23 + (second % 3);
/**
 * A first reading other than 0 counts as movement, so a depth stuck at 2 since second 0 still
 * counts at 600 and yields to 5.1 at 601.
 */
const steady = (value: number): Sensor => () => value; // biome-ignore format: a value
const echo = (metres: number): Sensor => (second) => metres + (second % 2) / 10; // biome-ignore format: a value

test.each<{ which: string; path: string; sensors: Sensor[]; cable?: string; from: number; values: (number | null)[] }>([
  { which: 'a wind unit beside one that stands still at 0', path: WIND, sensors: [gusty, steady(0)], from: 0, values: [23, 24, 25] },
  { which: 'the same in the other order', path: WIND, sensors: [steady(0), gusty], from: 0, values: [23, 24, 25] },
  { which: 'the same on one cable', path: WIND, sensors: [gusty, steady(0)], cable: 'II', from: 0, values: [23, 24, 25] },
  { which: 'a wind unit beside one that turns hard', path: WIND, sensors: [(s) => 3 + (s % 2), gusty], from: 61, values: [24, 25, 23] },
  { which: 'a wind unit in a calm', path: WIND, sensors: [(s) => (s < 50 ? 1 : 0)], from: 59, values: [1, 0, 0] },
  { which: 'a log beside one that weed has stopped', path: LOG, sensors: [(s) => (s < 50 ? 3 : 0), (s) => 3 + (s % 2)], from: 61, values: [4, 3, 4] },
  { which: 'one of two compasses', path: HEADING, sensors: [(s) => s, (s) => s + 0.1], from: 90, values: [90, 91, 92] },
  { which: 'a compass beside one that hangs', path: HEADING, sensors: [(s) => Math.min(s, 20), (s) => s + 0.1], from: 80, values: [20, 81.1, 82.1] },
  { which: 'a compass beside one that is silent', path: HEADING, sensors: [(s) => (s > 20 ? undefined : s), (s) => s + 0.1], from: 30, values: [20, 31.1, 32.1] },
  { which: 'the depth sounder with less water', path: DEPTH, sensors: [echo(5), echo(2)], from: 50, values: [2, 2.1, 2] },
  { which: 'a depth sounder beside one without an echo', path: DEPTH, sensors: [steady(null as never), echo(2)], from: 50, values: [2, 2.1, 2] },
  { which: 'a depth sounder beside one that hangs', path: DEPTH, sensors: [echo(5), steady(2)], from: 600, values: [2, 5.1, 5] },
])('$which counts', ({ path, sensors, cable, from, values }) => expect(readingsOf(path, sensors, from + 3, cable).slice(from)).toEqual(values)); // biome-ignore format: a table
