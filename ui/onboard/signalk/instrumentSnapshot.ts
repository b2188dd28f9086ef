/** What the boat's instruments say, in the units of Signal K. Null is unknown: nothing has come yet. */

export interface BoatPosition {
  latitude: number;
  longitude: number;
}

export interface NavigationReadings {
  position: BoatPosition | null;
  speedOverGround: number | null;
  /** Degrees true, in radians. */
  courseOverGround: number | null;
  headingMagnetic: number | null;
  headingTrue: number | null;
  speedThroughWater: number | null;
  magneticVariation: number | null;
  /** To starboard positive. */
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

export interface WindReadings {
  speedApparent: number | null;
  /** Both angles count from the bow, to port negative. */
  angleApparent: number | null;
  speedTrue: number | null;
  angleTrue: number | null;
  /** Where the wind comes from. */
  directionTrue: number | null;
}

export interface EnvironmentReadings {
  wind: WindReadings;
  /** Under the keel; under the transducer on a boat that measures no other. */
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
  /** The type and the tank's own id: "fuel.0". */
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
  /** In a second. */
  revolutions: number | null;
}

/** Where a satellite receiver says to be, and since when without a leap. */
export interface PlaceTold extends BoatPosition {
  at: number;
  since: number;
}

/** What a satellite receiver has told of its fix. */
export interface ReceiverTold {
  /** When it last told a quality; null for one that never does. */
  qualityAt: number | null;
  hasFix: boolean;
  /** The readings from before its values that no quality has confirmed yet, and since when there are any. */
  before: ({ since: number } & Pick<BoatReadings, 'navigation' | 'seenAt' | 'toldBy'>) | null;
  /** Null after an impossible one. */
  place: PlaceTold | null;
  /** No boat can be there: what it says of speed and course is no better. */
  isAstray: boolean;
}

export interface BoatReadings {
  serverName: string | null;
  /** As the server wrote it. */
  lastUpdate: string | null;
  navigation: NavigationReadings;
  environment: EnvironmentReadings;
  steering: SteeringReadings;
  batteries: readonly BatteryReading[];
  tanks: readonly TankReading[];
  engines: readonly EngineReading[];
  /**
   * When each value was last measured, by this computer's clock, under its Signal K path. Kept outside the groups, so
   * that a value which arrives unchanged doesn't change its group.
   */
  seenAt: Readonly<Record<string, number>>;
  /** The `$source` of the pressure, and of what a satellite receiver works out, under its Signal K path. */
  toldBy: Readonly<Record<string, string>>;
  /** By their `$source`. */
  receivers: Readonly<Record<string, ReceiverTold>>;
  /** Since when the position has gone on without a leap. */
  placedSince: number | null;
  /** Where the boat was before the last leap. */
  left: PlaceTold | null;
}

/** Records are replaced, never changed. A group stays the same one while none of its values changes. */
export interface InstrumentSnapshot extends BoatReadings {
  /** False while the values are only the last known ones. */
  connected: boolean;
}

export function emptySignalKSnapshot(): BoatReadings {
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
    toldBy: {},
    receivers: {},
    placedSince: null,
    left: null,
  };
}
