import { normalizeAngle180, normalizeAngle360 } from '../../../common/angles';
import type { PypilotState, PypilotValues } from './pypilotState';

/**
 * Whether a pypilot steers by the wind in a mode. Its headings are angles to the wind there: the wind comes from starboard if they
 * are positive.
 */
export const steersByWind = (mode: string) => mode.includes('wind');

/**
 * The command, in whole degrees, that turns the boat by some degrees, to starboard if they are positive. That makes the angle to the
 * wind smaller.
 */
export const turnedCommand = (command: number, degrees: number, mode: string) =>
  steersByWind(mode)
    ? normalizeAngle180(Math.round(command - degrees))
    : normalizeAngle360(Math.round(command + degrees));

/** The command for a typed number. An angle to the wind is typed without its side: the wind stays where it is. */
export const typedCommand = (typed: number, command: number, mode: string) =>
  steersByWind(mode) && command < 0 ? -typed : typed;

/**
 * The heading that the autopilot was last commanded to steer, even before it has reported it. Null until it has reported a chosen
 * mode, in which the number will mean something else.
 */
export function commandedHeading(data: PypilotState, unconfirmed: PypilotValues): number | null {
  if ('ap.mode' in unconfirmed) return null;
  const { 'ap.heading_command': heading } = unconfirmed;
  return typeof heading === 'number' ? heading : data.headingCommand;
}
