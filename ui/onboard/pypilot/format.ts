import { formatNumber } from '../../core/i18n/format';
import type { PypilotGains } from './pypilotState';

/** The main gains of the autopilot's PID controller. */
export const formatGainSummary = ({ P, I, D }: PypilotGains) =>
  `P=${formatNumber(P, 2)} I=${formatNumber(I, 2)} D=${formatNumber(D, 2)}`;

/** How strongly the pilot uses the rudder, in percent: 100 when the gains P and D add up to 4. */
export const aggressivenessPercent = ({ P, D }: PypilotGains) => Math.min(100, ((P + D) / 4) * 100);
