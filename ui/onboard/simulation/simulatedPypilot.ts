import {
  emptyPypilotState,
  emptyServoFlags,
  PYPILOT_DEFAULT_GAINS,
  type PypilotProfiles,
  type PypilotState,
} from '../pypilot/pypilotState';

/** The settings of the simulated autopilot that the sailor can change. */
export type PypilotDemoSettings = Pick<PypilotState, 'enabled' | 'mode' | 'tackAngle' | 'pilot' | 'gains'>;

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

/** The state of the simulated autopilot at the given time in seconds. Headings and speed come from the simulated boat. */
export function simulatedPypilotState(
  seconds: number,
  settings: PypilotDemoSettings,
  movement: Pick<PypilotState, 'heading' | 'headingCommand' | 'gpsSpeed'>,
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
