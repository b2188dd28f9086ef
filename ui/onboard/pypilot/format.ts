import { formatNumber } from '../../core/i18n/format';
import type { PypilotGains } from './pypilotState';

/** The main gains of the autopilot's PID controller, as far as it has reported them. */
export const formatGainSummary = (gains: Partial<PypilotGains>) =>
  (['P', 'I', 'D'] as const)
    .map((name) => `${name}=${gains[name] === undefined ? '---' : formatNumber(gains[name], 2)}`)
    .join(' ');

/** How strongly the pilot uses the rudder, in percent: 100 when the gains P and D add up to 4. */
export const aggressivenessPercent = ({ P = 0, D = 0 }: Partial<PypilotGains>) =>
  Math.min(100, ((P + D) / 4) * 100);
