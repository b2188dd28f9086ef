/**
 * The values that a pypilot, an open-source autopilot, reports: angles in degrees, speed in knots, ages and durations in
 * seconds. Null means that it hasn't reported the value yet, or that the sensor has failed.
 */
export interface PypilotState {
  enabled: boolean;
  mode: string;
  heading: number | null;
  headingCommand: number | null;
  tackState: string;
  tackDirection: string | null;
  tackAngle: number | null;
  servoEngaged: boolean | null;
  servoCurrent: number | null;
  servoVoltage: number | null;
  servoControllerTemp: number | null;
  servoMotorTemp: number | null;
  servoFlags: PypilotServoFlags;
  pitch: number | null;
  roll: number | null;
  heel: number | null;
  gpsSpeed: number | null;
  pilot: string | null;
  gains: PypilotProfiles;
  compassCalibrated: boolean | null;
  compassCalibrationAge: number | null;
  runtime: number | null;
  watts: number | null;
}

export interface PypilotServoFlags {
  overCurrent: boolean;
  overTemperature: boolean;
  noMotor: boolean;
  faultPin: boolean;
  engaged: boolean;
  invalid: boolean;
}

/** Pypilot's names for the gains of its PID controller. */
export const PYPILOT_GAINS = ['P', 'I', 'D', 'DD', 'PR', 'FF'] as const;
export type PypilotGain = (typeof PYPILOT_GAINS)[number];
export type PypilotGains = Readonly<Record<PypilotGain, number>>;

/** The steering algorithms, which pypilot calls pilots. Each has its own gains. */
export const PYPILOT_PILOTS = ['basic', 'absolute', 'wind'] as const;
export type PypilotPilot = (typeof PYPILOT_PILOTS)[number];
/** The gains that the autopilot has reported. Some pilots don't have all of them. */
export type PypilotProfiles = Readonly<Record<PypilotPilot, Partial<PypilotGains>>>;

export type PypilotValue = number | boolean | string;
/** Values by the autopilot's keys. */
export type PypilotValues = Readonly<Record<string, PypilotValue>>;

export const PYPILOT_DEFAULT_GAINS: PypilotGains = { P: 0.3, I: 0, D: 0.1, DD: 0, PR: 0, FF: 0 };

export const emptyServoFlags = (): PypilotServoFlags => ({
  overCurrent: false,
  overTemperature: false,
  noMotor: false,
  faultPin: false,
  engaged: false,
  invalid: false,
});

export const emptyPypilotState = (): PypilotState => ({
  enabled: false,
  mode: 'compass',
  heading: null,
  headingCommand: null,
  tackState: 'none',
  tackDirection: null,
  tackAngle: null,
  servoEngaged: null,
  servoCurrent: null,
  servoVoltage: null,
  servoControllerTemp: null,
  servoMotorTemp: null,
  servoFlags: emptyServoFlags(),
  pitch: null,
  roll: null,
  heel: null,
  gpsSpeed: null,
  pilot: null,
  gains: { basic: {}, absolute: {}, wind: {} },
  compassCalibrated: null,
  compassCalibrationAge: null,
  runtime: null,
  watts: null,
});

/** The autopilot's keys, with the field and the type of each. A "flag" may also be sent as a number. */
const FIELDS: Readonly<Record<string, readonly [keyof PypilotState, 'flag' | 'string' | 'number']>> = {
  'ap.enabled': ['enabled', 'flag'],
  'ap.mode': ['mode', 'string'],
  'ap.heading': ['heading', 'number'],
  'ap.heading_command': ['headingCommand', 'number'],
  'ap.tack.state': ['tackState', 'string'],
  'ap.tack.direction': ['tackDirection', 'string'],
  'ap.tack.angle': ['tackAngle', 'number'],
  'servo.engaged': ['servoEngaged', 'flag'],
  'servo.current': ['servoCurrent', 'number'],
  'servo.voltage': ['servoVoltage', 'number'],
  'servo.controller_temp': ['servoControllerTemp', 'number'],
  'servo.motor_temp': ['servoMotorTemp', 'number'],
  'imu.pitch': ['pitch', 'number'],
  'imu.roll': ['roll', 'number'],
  'imu.heel': ['heel', 'number'],
  'gps.speed': ['gpsSpeed', 'number'],
  'ap.pilot': ['pilot', 'string'],
  'imu.compass.calibration': ['compassCalibrated', 'flag'],
  'imu.compass.calibration.age': ['compassCalibrationAge', 'number'],
  'ap.runtime': ['runtime', 'number'],
  'servo.watts': ['watts', 'number'],
};

const gainKey = (pilot: string, gain: string) => `ap.pilot.${pilot}.${gain}`;

/** The autopilot's keys for the gains. */
const GAINS = new Map(
  PYPILOT_PILOTS.flatMap((pilot) =>
    PYPILOT_GAINS.map((gain) => [gainKey(pilot, gain), { pilot, gain }] as const),
  ),
);

/** The keys that the autopilot is asked to report: those of `FIELDS` and `GAINS`, and the servo's flags. */
export const PYPILOT_WATCH_KEYS: readonly string[] = (() => {
  const keys = Object.keys(FIELDS);
  keys.splice(keys.indexOf('servo.motor_temp') + 1, 0, 'servo.flags');
  keys.splice(keys.indexOf('ap.pilot') + 1, 0, ...GAINS.keys());
  return keys;
})();

/** Returns the state after one reported value. Returns the same object if the key isn't used here. */
export function applyPypilotValue(state: PypilotState, key: string, value: unknown): PypilotState {
  const gain = GAINS.get(key);
  if (gain) return typeof value === 'number' ? withGain(state, gain, value) : state;
  if (key === 'servo.flags') return { ...state, servoFlags: parseServoFlags(value) };
  const [field, type] = Object.hasOwn(FIELDS, key) ? (FIELDS[key] ?? []) : [];
  if (!field) return state;
  if (type === 'flag') return { ...state, [field]: Boolean(value) };
  // A failed sensor sends "false". Its last value must not be taken for the current one.
  if (type === 'number' && value === false) return { ...state, [field]: null };
  return typeof value === type ? { ...state, [field]: value } : state;
}

function withGain(
  state: PypilotState,
  { pilot, gain }: { pilot: PypilotPilot; gain: PypilotGain },
  value: number,
): PypilotState {
  return { ...state, gains: { ...state.gains, [pilot]: { ...state.gains[pilot], [gain]: value } } };
}

/**
 * The servo's flags. The autopilot reports them either as a text with their names, or as a number, in which the first flag here is
 * bit 0, the second bit 1 and so on.
 */
const FLAG_NAMES: readonly [keyof PypilotServoFlags, RegExp][] = [
  ['overCurrent', /OVERCURRENT/],
  ['overTemperature', /OVERTEMP/],
  ['noMotor', /NO_?MOTOR/],
  ['faultPin', /FAULT/],
  ['engaged', /ENGAGED/],
  ['invalid', /INVALID/],
];

export function parseServoFlags(value: unknown): PypilotServoFlags {
  const flags = emptyServoFlags();
  for (const [bit, [flag, name]] of FLAG_NAMES.entries()) {
    if (typeof value === 'string') flags[flag] = name.test(value);
    if (typeof value === 'number') flags[flag] = (value & (1 << bit)) !== 0;
  }
  return flags;
}

/** Whether the reported state contains the value of a command, which means that the autopilot has applied it. */
export function isReported(state: PypilotState, key: string, value: PypilotValue): boolean {
  if (key === 'ap.tack.state') return state.tackState !== 'none';
  if (key === 'imu.compass.calibration') return false; // nothing reports the start of a calibration
  const gain = GAINS.get(key);
  const field = FIELDS[key]?.[0];
  const reported = gain ? state.gains[gain.pilot][gain.gain] : field && state[field];
  if (typeof value !== 'number' || typeof reported !== 'number') return reported === value;
  // A heading of 360° is reported as 0°.
  const difference = Math.abs(reported - value) % 360;
  return Math.min(difference, 360 - difference) < 0.005;
}

export interface PypilotCommands {
  enable(): void;
  disable(): void;
  setMode(mode: string): void;
  setHeading(degrees: number): void;
  /** Null in the wind modes, where the autopilot chooses the direction itself. */
  tack(direction: 'port' | 'starboard' | null): void;
  setTackAngle(degrees: number): void;
  setPilot(pilot: string): void;
  setGain(pilot: string, gain: PypilotGain, value: number): void;
  startCalibration(): void;
}

export const pypilotCommands = (send: (key: string, value: PypilotValue) => void): PypilotCommands => ({
  enable: () => send('ap.enabled', true),
  disable: () => send('ap.enabled', false),
  setMode: (mode) => send('ap.mode', mode),
  setHeading: (degrees) => send('ap.heading_command', degrees),
  tack(direction) {
    if (direction) send('ap.tack.direction', direction);
    send('ap.tack.state', 'begin');
  },
  setTackAngle: (degrees) => send('ap.tack.angle', degrees),
  setPilot: (pilot) => send('ap.pilot', pilot),
  setGain: (pilot, gain, value) => send(gainKey(pilot, gain), value),
  startCalibration: () => send('imu.compass.calibration', true),
});
