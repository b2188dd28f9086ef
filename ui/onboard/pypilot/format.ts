import { normalizeAngle360 } from '../../../common/angles';
import { dayLetter, formatNumber } from '../../core/i18n/format';
import type { PypilotGains } from './pypilotState';

/** "2h 1m", "59m". */
export function formatRuntime(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  return minutes < 60 ? `${minutes}m` : `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
}

/** "60s", "59m", "1d". */
export function formatCalibrationAge(seconds: number): string {
  if (seconds < 60) return `${Math.round(seconds)}s`;
  if (seconds < 3600) return `${Math.floor(seconds / 60)}m`;
  return seconds < 86_400
    ? `${Math.floor(seconds / 3600)}h`
    : `${Math.floor(seconds / 86_400)}${dayLetter()}`;
}

export const formatGainSummary = ({ P, I, D }: PypilotGains) =>
  `P=${formatNumber(P, 2)} I=${formatNumber(I, 2)} D=${formatNumber(D, 2)}`;

/** How hard the pilot works the rudder, in percent. */
export const aggressivenessPercent = ({ P, D }: PypilotGains) => Math.min(100, ((P + D) / 4) * 100);

/** The commanded course changed by a step, from 0 to 359. */
export const steppedHeading = (command: number, step: number) => normalizeAngle360(command + step);
