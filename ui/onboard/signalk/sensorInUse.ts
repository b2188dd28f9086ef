import type { SensorReading } from './instrumentSnapshot';

// Decides which of several sensors of one value counts: two wind units, two logs, or one whose readings arrive in two ways. One that
// has failed often goes on sending: it stands still at 0, or repeats its last value.

/** Speeds that something measures by turning. If it is fouled or worn, it shows too little, never too much. */
const WHEELS: ReadonlySet<string> = new Set([
  'environment.wind.speedApparent',
  'environment.wind.speedTrue',
  'navigation.speedThroughWater',
]);
const DEPTHS: ReadonlySet<string> = new Set([
  'environment.depth.belowKeel',
  'environment.depth.belowTransducer',
]);
const ANGLES: ReadonlySet<string> = new Set([
  'environment.wind.angleApparent',
  'environment.wind.angleTrueWater',
  'environment.wind.directionTrue',
  'navigation.headingMagnetic',
  'navigation.headingTrue',
]);

/** Whether the sensors of the value under this Signal K path are compared. */
export const isCompared = (path: string): boolean => WHEELS.has(path) || DEPTHS.has(path) || ANGLES.has(path);

/** Time after which another sensor replaces a silent one. */
const SILENT_MS = 10_000;
/** One that repeats its value for so long, to the last digit, has failed if another one moves. */
const STANDSTILL_MS = 60_000;
/** Longer for depths, which hardly change while the boat lies still or is aground. */
const STANDSTILL_OF_DEPTH_MS = 10 * 60_000;

const isRecent = (timeMs: number, now: number, limitMs: number) => Math.abs(now - timeMs) <= limitMs;

const isMoving = ({ movedMs }: SensorReading, path: string, now: number) =>
  isRecent(movedMs, now, DEPTHS.has(path) ? STANDSTILL_OF_DEPTH_MS : STANDSTILL_MS);

/** A value that has arrived. Null if the sensor has none, as a depth sounder without an echo. */
interface Arrival {
  path: string;
  source: string;
  value: unknown;
  measuredMs: number;
}

/** Returns the readings of the sensors of one value after the next one has arrived. Silent sensors are left out. */
export function afterReading(
  before: readonly SensorReading[] = [],
  { path, source, value, measuredMs }: Arrival,
  now: number,
): readonly SensorReading[] {
  const isWheel = WHEELS.has(path);
  // Two units on one cable often have one `$source`. If one of them stands still at 0, it counts as another sensor.
  const sensor = isWheel && value === 0 ? `${source} at rest` : source;
  const others = before.filter(
    (other) => other.sensor !== sensor && isRecent(other.measuredMs, now, SILENT_MS),
  );
  if (typeof value !== 'number') return others;
  const last = before.find((other) => other.sensor === sensor);
  const turnsHard =
    isWheel && (value === 0 || others.some((other) => value < other.value / 2 && isMoving(other, path, now)));
  const hasMoved = !turnsHard && value !== last?.value;
  const movedMs = hasMoved ? measuredMs : (last?.movedMs ?? Number.NEGATIVE_INFINITY);
  return [...others, { sensor, value, measuredMs, movedMs }];
}

/**
 * Returns the reading that counts: that of a sensor that moves, if any does. Among several it is the one in use so far, because two
 * compasses differ by some degrees. Of depth sounders it is the one that shows less.
 */
export function sensorInUse(
  sensors: readonly SensorReading[],
  path: string,
  sensorSoFar: string | undefined,
  now: number,
): SensorReading | undefined {
  const moving = sensors.filter((reading) => isMoving(reading, path, now));
  const working = (moving.length > 0 ? moving : sensors).toSorted((a, b) => a.value - b.value);
  if (DEPTHS.has(path)) return working[0];
  return working.find(({ sensor }) => sensor === sensorSoFar) ?? working.at(-1);
}
