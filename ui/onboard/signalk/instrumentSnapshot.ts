import * as v from 'valibot';

// The readings of the boat's instruments, in the units of Signal K: metres a second, radians, kelvin and pascal. Null is
// unknown.

export interface SignalKPosition {
  latitude: number;
  longitude: number;
}

export interface NavigationReadings {
  position: SignalKPosition | null;
  speedOverGround: number | null;
  /** True, not magnetic. */
  courseOverGround: number | null;
  headingMagnetic: number | null;
  headingTrue: number | null;
  speedThroughWater: number | null;
  magneticVariation: number | null;
  /** Positive to starboard. */
  heel: number | null;
}

/** The true heading in radians; without one, the magnetic heading corrected by the variation, if that is known. */
export function headingOf({
  headingTrue,
  headingMagnetic,
  magneticVariation,
}: NavigationReadings): number | null {
  if (headingTrue !== null || headingMagnetic === null) return headingTrue;
  return headingMagnetic + (magneticVariation ?? 0);
}

/** Whether `headingOf` returns a heading by the compass, because the variation is unknown. */
export const isByCompass = ({ headingTrue, headingMagnetic, magneticVariation }: NavigationReadings) =>
  headingTrue === null && headingMagnetic !== null && magneticVariation === null;

export interface WindReadings {
  speedApparent: number | null;
  /** Both angles are from the bow, negative to port. */
  angleApparent: number | null;
  speedTrue: number | null;
  angleTrue: number | null;
  /** True direction that the wind comes from. */
  directionTrue: number | null;
}

export interface EnvironmentReadings {
  wind: WindReadings;
  /** Below the keel if the boat sends that, otherwise below the transducer. */
  depth: number | null;
  waterTemperature: number | null;
  outsidePressure: number | null;
  outsideTemperature: number | null;
}

export interface SteeringReadings {
  /** As sent: "standby", "auto", "wind". */
  autopilotState: string | null;
  rudderAngle: number | null;
}

export interface BatteryReading {
  id: string;
  name: string;
  voltage: number | null;
  /** Positive while charging. */
  current: number | null;
  stateOfCharge: number | null;
}

export interface TankReading {
  /** The type with the tank's own number: "fuel.0". */
  id: string;
  type: string;
  /** From 0 to 1. */
  currentLevel: number | null;
  /** Cubic metres. */
  capacity: number | null;
}

export interface EngineReading {
  id: string;
  /** As sent: "started", "stopped", "unusable". */
  state: string | null;
  /** Revolutions per second. */
  revolutions: number | null;
}

/** A position from a GPS receiver. */
export interface ReceiverPosition extends SignalKPosition {
  /** When it was reported. */
  timeMs: number;
  /** When the receiver's position last leapt, or was first reported. */
  since: number;
}

const Place = v.object({ latitude: v.number(), longitude: v.number(), since: v.optional(v.number(), 0) });

/** The position that a receiver reported last: a `ReceiverPosition`, and what shows whether the receiver hangs. */
export const ReportedPosition = v.object({
  ...Place.entries,
  timeMs: v.number(),
  /**
   * For how long it has been repeated to the last digit while the boat seemed to move. The sum of the times between reports: setting
   * the clock doesn't change it.
   */
  heldMs: v.number(),
  /** Since when it is ignored because another receiver shows the boat elsewhere. Null if it isn't. */
  disputedSince: v.optional(v.nullable(v.number()), null),
  /** Where all receivers were when it was first reported, by their `$source`. For a later one, where that was first. */
  receiversThen: v.record(v.string(), Place),
  /** Whether the boat was under way there. She can't come to rest without another position. */
  isFromUnderWay: v.boolean(),
  /** True if it is repeated while the boat moves. Then the receiver's speed and course are ignored, too. */
  isHung: v.boolean(),
});
export type ReportedPosition = v.InferOutput<typeof ReportedPosition>;

/** The state of a GPS receiver and its fix. */
export interface ReceiverState {
  /** When it last reported the quality of its fix; null for one that never does. */
  qualityAt: number | null;
  hasFix: boolean;
  /** Whether its last RMC sentence was marked as void. Null if the server doesn't pass the mark on. */
  isVoid: boolean | null;
  /** Readings from before its latest values. They are restored when the next quality report says that it had no fix. */
  checkpoint: ({ since: number } & Pick<BoatReadings, 'navigation' | 'seenAt' | 'sources'>) | null;
  /** False if it has just reported none, or an impossible one. */
  hasPosition: boolean;
  /** Its last position; null before the first one. */
  position: ReportedPosition | null;
  /** When it last reported a speed; null if that was the speed of a boat at rest. */
  movesAt: number | null;
  /** True if the boat can't be at its position. Then its speed and course are ignored, too. */
  isImplausible: boolean;
}

/** The last reading of one of the sensors that measure a value. */
export interface SensorReading {
  /** Its `$source`, or a name for one of several sensors that share it. */
  sensor: string;
  value: number;
  measuredMs: number;
  /** When it last showed that the sensor moves with the boat or the wind. */
  movedMs: number;
}

export interface BoatReadings {
  serverName: string | null;
  /** Time of the last message, as the server wrote it. */
  lastUpdate: string | null;
  navigation: NavigationReadings;
  environment: EnvironmentReadings;
  steering: SteeringReadings;
  batteries: readonly BatteryReading[];
  tanks: readonly TankReading[];
  engines: readonly EngineReading[];
  /**
   * When each value was last measured, by this computer's clock, under its Signal K path. Kept outside groups
   * such as `navigation`, so that a value which arrives unchanged doesn't change its group.
   */
  seenAt: Readonly<Record<string, number>>;
  /** The sensor whose reading is used, by Signal K path. For the pressure and the GPS receiver's values it is a `$source`. */
  sources: Readonly<Record<string, string>>;
  /** The readings of all sensors of one value, by its Signal K path. `sensorInUse` explains it. */
  sensors: Readonly<Record<string, readonly SensorReading[]>>;
  /** Whether the last RMC sentence was marked as void, by its talker: "GP". */
  voidSentences: Readonly<Record<string, boolean>>;
  /** The GPS receivers, by their `$source`. */
  receivers: Readonly<Record<string, ReceiverState>>;
  /** The `$source` of the boat's own AIS transponder, if it has reported. */
  transponder: string | null;
  /** When the position last leapt, or was first reported. */
  positionSince: number | null;
  /**
   * The position before the last leap, or that of another receiver that has begun to disagree since. Null if there was neither, or the
   * position has leapt back.
   */
  positionBeforeLeap: ReceiverPosition | null;
}

/** The readings at one moment. Immutable: a group keeps its identity while none of its values changes. */
export interface InstrumentSnapshot extends BoatReadings {
  /** False when the connection is lost, and these are the last known readings. */
  connected: boolean;
}

export function emptySignalKSnapshot(receivers: BoatReadings['receivers'] = {}): BoatReadings {
  return {
    serverName: null,
    lastUpdate: null,
    navigation: {
      position: null,
      speedOverGround: null,
      courseOverGround: null,
      headingMagnetic: null,
      headingTrue: null,
      speedThroughWater: null,
      magneticVariation: null,
      heel: null,
    },
    environment: {
      wind: {
        speedApparent: null,
        angleApparent: null,
        speedTrue: null,
        angleTrue: null,
        directionTrue: null,
      },
      depth: null,
      waterTemperature: null,
      outsidePressure: null,
      outsideTemperature: null,
    },
    steering: { autopilotState: null, rudderAngle: null },
    batteries: [],
    tanks: [],
    engines: [],
    seenAt: {},
    sources: {},
    sensors: {},
    voidSentences: {},
    receivers,
    transponder: null,
    positionSince: null,
    positionBeforeLeap: null,
  };
}
