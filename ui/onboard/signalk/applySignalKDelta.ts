import * as v from 'valibot';
import { type Figure, isPossible, isPossiblePlace } from '../../../common/possible';
import type {
  BatteryReading,
  BoatPosition,
  BoatReadings,
  EngineReading,
  TankReading,
} from './instrumentSnapshot';
import { SLOW_MS } from './readingAge';
import {
  afterPlace,
  afterQuality,
  beforeValuesOf,
  FIX_QUALITY,
  hasFix,
  isOfReceiver,
  tellsFix,
} from './receiverFix';
import { kelvinToCelsius, msToKnots, paToHpa } from './units';

export const SignalKUpdate = v.object({
  timestamp: v.optional(v.string()),
  $source: v.optional(v.string()),
  source: v.fallback(v.optional(v.object({ sentence: v.optional(v.string()) })), undefined),
  values: v.optional(v.array(v.object({ path: v.string(), value: v.unknown() }))),
});
export type SignalKUpdate = v.InferOutput<typeof SignalKUpdate>;

export interface SignalKDelta {
  updates: readonly SignalKUpdate[];
}

/** When a value was measured, by this computer's clock. */
export type MeasuredAt = (path: string, update: SignalKUpdate, value: unknown) => number;

const POSITION = 'navigation.position';
const ATTITUDE = 'navigation.attitude';
const AUTOPILOT_STATE = 'steering.autopilot.state';
export const PRESSURE = 'environment.outside.pressure';
const BELOW_KEEL = 'environment.depth.belowKeel';
const BELOW_TRANSDUCER = 'environment.depth.belowTransducer';

/** Where the number under a path stands: the field behind its groups. */
const NUMBERS: Readonly<Record<string, readonly string[]>> = {
  'navigation.speedOverGround': ['navigation', 'speedOverGround'],
  'navigation.courseOverGroundTrue': ['navigation', 'courseOverGround'],
  'navigation.headingMagnetic': ['navigation', 'headingMagnetic'],
  'navigation.headingTrue': ['navigation', 'headingTrue'],
  'navigation.speedThroughWater': ['navigation', 'speedThroughWater'],
  'navigation.magneticVariation': ['navigation', 'magneticVariation'],
  'environment.wind.speedApparent': ['environment', 'wind', 'speedApparent'],
  'environment.wind.angleApparent': ['environment', 'wind', 'angleApparent'],
  'environment.wind.speedTrue': ['environment', 'wind', 'speedTrue'],
  'environment.wind.angleTrueWater': ['environment', 'wind', 'angleTrue'],
  'environment.wind.directionTrue': ['environment', 'wind', 'directionTrue'],
  [BELOW_KEEL]: ['environment', 'depth'],
  [BELOW_TRANSDUCER]: ['environment', 'depth'],
  'environment.water.temperature': ['environment', 'waterTemperature'],
  [PRESSURE]: ['environment', 'outsidePressure'],
  'environment.outside.temperature': ['environment', 'outsideTemperature'],
  'steering.rudderAngle': ['steering', 'rudderAngle'],
};

/** What a table has under a path. The server takes any text for one, "constructor" too. */
const ownOf = <T>(table: Readonly<Record<string, T>>, path: string): T | undefined =>
  Object.hasOwn(table, path) ? table[path] : undefined;

const isNumber = (value: unknown): value is number => Number.isFinite(value);

/** Of an attitude, which has a pitch and a yaw, too. */
function rollOf(value: unknown): number | null {
  const { roll } = (value ?? {}) as { roll?: unknown };
  return isNumber(roll) ? roll : null;
}

export function isSignalKPosition(value: unknown): value is BoatPosition {
  const { latitude, longitude } = (value ?? {}) as Partial<BoatPosition>;
  return isNumber(latitude) && isNumber(longitude) && isPossiblePlace({ lat: latitude, lng: longitude });
}

const same = (value: number) => value;
const FIGURES: Readonly<Record<string, [figure: Figure, convert: (value: number) => number]>> = {
  'navigation.speedOverGround': ['shipKn', msToKnots],
  'navigation.speedThroughWater': ['shipKn', msToKnots],
  'environment.wind.speedApparent': ['windKn', msToKnots],
  'environment.wind.speedTrue': ['windKn', msToKnots],
  [BELOW_KEEL]: ['depthM', same],
  [BELOW_TRANSDUCER]: ['depthM', same],
  'environment.water.temperature': ['waterC', kelvinToCelsius],
  [PRESSURE]: ['seaPressureHpa', paToHpa],
  'environment.outside.temperature': ['airC', kelvinToCelsius],
};

/** The value, or null for a number that no sensor can have measured. */
function possibleReading(path: string, value: unknown): unknown {
  const [figure, convert] = ownOf(FIGURES, path) ?? [];
  return figure && convert && isNumber(value) && !isPossible(figure, convert(value)) ? null : value;
}

/** The readings after a message of the stream; the same record when it carried no value. */
export function applySignalKDelta(
  readings: BoatReadings,
  { updates }: SignalKDelta,
  now = Date.now(),
  measuredAt: MeasuredAt = () => now,
): BoatReadings {
  if (updates.every(({ values = [] }) => values.length === 0)) return readings;
  const next = updates.reduce((before, update) => afterUpdate(before, update, now, measuredAt), readings);
  const lastUpdate = updates.findLast(({ timestamp }) => timestamp)?.timestamp ?? readings.lastUpdate;
  return { ...next, lastUpdate };
}

function afterUpdate(
  readings: BoatReadings,
  update: SignalKUpdate,
  now: number,
  measuredAt: MeasuredAt,
): BoatReadings {
  const { $source = '', values = [] } = update;
  let next = afterReceiver(readings, update, now, measuredAt);
  const seenAt = { ...next.seenAt };
  const toldBy = { ...next.toldBy };
  for (const { path, value: told } of values) {
    if (path === BELOW_TRANSDUCER && BELOW_KEEL in seenAt) continue;
    const value = possibleReading(path, told);
    if (value === null && !(path in seenAt)) continue;
    // A receiver without satellites repeats its last place, and its server passes it on as a new one.
    const isFixed = value !== null && isOfReceiver(path);
    if (isFixed && !hasFix(next, $source)) continue;
    const after = withValue(next, path, value);
    if (!after) continue;
    const at = measuredAt(path, update, value);
    // On a new connection the server also sends the last words of sensors that have long fallen silent. What is
    // measured just now always counts: this computer's clock may have been set back.
    if (at < now && at < (seenAt[path] ?? 0)) continue;
    if (path === PRESSURE) {
      // Two barometers are hectopascals apart, and in turns they would show a fall: one is heard until it falls silent.
      const isOther = readings.environment.outsidePressure !== null && toldBy[path] !== $source;
      if (isOther && Math.abs(now - (seenAt[path] ?? 0)) <= SLOW_MS) continue;
      if (value !== null) toldBy[path] = $source;
    }
    seenAt[path] = at;
    if (isFixed) toldBy[path] = $source;
    next = after;
  }
  return { ...next, seenAt, toldBy };
}

/** Heeds what a satellite receiver says of its fix, before any of its values is taken. */
function afterReceiver(
  readings: BoatReadings,
  update: SignalKUpdate,
  now: number,
  measuredAt: MeasuredAt,
): BoatReadings {
  const { $source = '', values = [] } = update;
  const quality = values.find(({ path }) => path === FIX_QUALITY)?.value;
  const isGood = tellsFix(quality);
  let next = readings;
  if (isGood !== null)
    next = afterQuality(next, $source, isGood, measuredAt(FIX_QUALITY, update, quality), now);
  else if (values.some(({ path }) => isOfReceiver(path))) next = beforeValuesOf(next, $source, now);
  const place = values.find(({ path }) => path === POSITION);
  return place ? afterPlace(next, $source, isSignalKPosition(place.value) ? place.value : null, now) : next;
}

/** Null when the path is none of ours, or its value is of another kind. */
function withValue(readings: BoatReadings, path: string, value: unknown): BoatReadings | null {
  if (!isOfItsKind(path, value)) return null;
  if (path === POSITION) {
    const { latitude, longitude } = value as BoatPosition;
    const before = readings.navigation.position;
    if (before?.latitude === latitude && before.longitude === longitude) return readings;
    return withField(readings, ['navigation', 'position'], { latitude, longitude });
  }
  if (path === ATTITUDE) return withField(readings, ['navigation', 'heel'], rollOf(value));
  if (path === AUTOPILOT_STATE) return withField(readings, ['steering', 'autopilotState'], value);
  if (path.startsWith('electrical.batteries.')) {
    return withField(readings, ['batteries'], updateBattery(readings.batteries, path, value));
  }
  if (path.startsWith('tanks.')) {
    return withField(readings, ['tanks'], updateTank(readings.tanks, path, value));
  }
  if (path.startsWith('propulsion.')) {
    return withField(readings, ['engines'], updateEngine(readings.engines, path, value));
  }
  const place = ownOf(NUMBERS, path);
  return place ? withField(readings, place, value) : null;
}

/**
 * A sensor without a reading sends null, as a sounder without an echo does. Only the position can't become null: the
 * last one stays, with its age.
 */
function isOfItsKind(path: string, value: unknown): boolean {
  if (path === POSITION) return isSignalKPosition(value);
  if (path === ATTITUDE) return typeof value === 'object';
  const isWord =
    path === AUTOPILOT_STATE || /^(electrical\.batteries\.[^.]+\.name|propulsion\.[^.]+\.state)$/.test(path);
  return isWord ? typeof value === 'string' : value === null || isNumber(value);
}

/** A copy of the record with one nested field changed; the same record when the value is the same. */
function withField<T extends object>(record: T, [name = '', ...rest]: readonly string[], value: unknown): T {
  const before = record[name as keyof T];
  const after = rest.length ? withField(before as object, rest, value) : value;
  return Object.is(before, after) ? record : { ...record, [name]: after };
}

const BATTERY_FIELDS: Readonly<Record<string, keyof BatteryReading>> = {
  voltage: 'voltage',
  current: 'current',
  'capacity.stateOfCharge': 'stateOfCharge',
  name: 'name',
};

/** The batteries after a value under `electrical.batteries.`; one that is new comes last. */
export function updateBattery(
  batteries: readonly BatteryReading[],
  path: string,
  value: unknown,
): readonly BatteryReading[] {
  const [, , id = '', ...rest] = path.split('.');
  const field = BATTERY_FIELDS[rest.join('.')];
  if (!field || !isOfItsKind(path, value)) return batteries;
  const fresh = { id, name: id, voltage: null, current: null, stateOfCharge: null };
  return withItemField(batteries, fresh, field, value);
}

/** The tanks after a value under `tanks.`; one that is new comes last. */
export function updateTank(
  tanks: readonly TankReading[],
  path: string,
  value: unknown,
): readonly TankReading[] {
  const [, type = '', name, field] = path.split('.');
  if ((field !== 'currentLevel' && field !== 'capacity') || !isOfItsKind(path, value)) return tanks;
  return withItemField(
    tanks,
    { id: `${type}.${name}`, type, currentLevel: null, capacity: null },
    field,
    value,
  );
}

/** The engines after a value under `propulsion.`. */
function updateEngine(
  engines: readonly EngineReading[],
  path: string,
  value: unknown,
): readonly EngineReading[] {
  const [, id = '', field, ...rest] = path.split('.');
  if ((field !== 'state' && field !== 'revolutions') || rest.length > 0) return engines;
  return withItemField(engines, { id, state: null, revolutions: null }, field, value);
}

function withItemField<T extends { id: string }>(
  list: readonly T[],
  fresh: T,
  field: keyof T & string,
  value: unknown,
): readonly T[] {
  const before = list.find(({ id }) => id === fresh.id);
  const after = withField(before ?? fresh, [field], value);
  if (!before) return [...list, after];
  return after === before ? list : list.map((item) => (item === before ? after : item));
}
