import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { steersByWind, turnedCommand } from '../pypilot/pypilotModes';
import {
  emptyPypilotState,
  emptyServoFlags,
  PYPILOT_DEFAULT_GAINS,
  type PypilotProfiles,
  type PypilotState,
} from '../pypilot/pypilotState';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { ifKnown, msToKnots } from '../signalk/units';
import type { useSimulatedSignalK } from './useSimulatedSignalK';

/** The settings of the simulated autopilot that the sailor can change. */
export type PypilotDemoSettings = Pick<PypilotState, 'enabled' | 'mode' | 'pilot' | 'gains'> & {
  tackAngle: number;
};

const gains: PypilotProfiles = {
  basic: { ...PYPILOT_DEFAULT_GAINS, I: 0.02, FF: 0.5 },
  absolute: { P: 0.4, I: 0.01, D: 0.15, DD: 0.05, PR: 0, FF: 0 },
  wind: { P: 0.25, I: 0, D: 0.08, DD: 0, PR: 0.1, FF: 0.3 },
};

export const SIMULATED_PYPILOT_SETTINGS: PypilotDemoSettings = {
  enabled: true,
  mode: 'compass',
  tackAngle: 100,
  pilot: 'basic',
  gains,
};

type Movement = Pick<PypilotState, 'heading' | 'headingCommand' | 'gpsSpeed'>;
type SimulatedBoat = ReturnType<typeof useSimulatedSignalK.getState>;

/** The boat's heading as the autopilot gives it in a mode: an angle to the wind, a course or a compass heading. */
function headingIn({ navigation, environment: { wind } }: InstrumentSnapshot, mode: string): number | null {
  const headings: Partial<Record<string, number | null>> = {
    gps: navigation.courseOverGround,
    wind: wind.angleApparent,
    'true wind': wind.angleTrue,
  };
  return ifKnown(headings[mode] ?? navigation.headingMagnetic, radToDeg);
}

/** How the simulated boat moves, in the autopilot's values. The command is the present heading until she is given another. */
export function simulatedMovement({ data, heading, orderedHeading }: SimulatedBoat, mode: string): Movement {
  const bow = ifKnown(data?.navigation.headingTrue ?? null, radToDeg);
  const reported = data && headingIn(data, mode);
  return {
    heading: reported,
    headingCommand:
      reported === null || bow === null
        ? null
        : turnedCommand(reported, (orderedHeading ?? heading) - bow, mode),
    gpsSpeed: ifKnown(data?.navigation.speedOverGround ?? null, msToKnots),
  };
}

/** The true heading to which a command turns the simulated boat; null while she has none. */
export function orderedHeading({ data }: SimulatedBoat, mode: string, command: number): number | null {
  const bow = ifKnown(data?.navigation.headingTrue ?? null, radToDeg);
  const reported = data && headingIn(data, mode);
  if (reported === null || bow === null) return null;
  const difference = command - reported;
  return normalizeAngle360(bow + (steersByWind(mode) ? -difference : difference));
}

/** The state of the simulated autopilot at the given time in seconds. Headings and speed come from the simulated boat. */
export function simulatedPypilotState(
  seconds: number,
  settings: PypilotDemoSettings,
  movement: Movement,
): PypilotState {
  const wave = (frequency: number) => Math.sin(frequency * 0.02 * seconds);
  const { enabled } = settings;
  return {
    ...emptyPypilotState(),
    ...settings,
    ...movement,
    servoEngaged: enabled,
    servoFlags: { ...emptyServoFlags(), engaged: enabled },
    servoCurrent: 0.8 + 0.4 * wave(0.5) + 0.1 * Math.random(),
    servoVoltage: 12.6 + 0.3 * wave(0.08),
    servoControllerTemp: 38 + 5 * wave(0.02),
    servoMotorTemp: 32 + 4 * wave(0.03),
    pitch: 2.1 + 3 * wave(0.8),
    roll: 8 * wave(0.6),
    heel: 12 + 6 * wave(0.4),
    compassCalibrated: true,
    compassCalibrationAge: 3600 + 10 * seconds,
    runtime: 7200 + seconds,
    watts: 2.4 + 1.2 * wave(0.3),
  };
}
