import { directionOf } from '../../../common/angles';
import { KNOTS_PER_MPS } from '../../../common/units';
import { formatNumber } from '../../core/i18n/format';
import type { Text } from '../../core/i18n/texts';
import { productivity } from './fromSpaceTexts';

/** Colours of the sea surface's height above or below its usual one. Each is for heights up to a bound in metres. */
const ANOMALIES: readonly [upTo: number, colour: string][] = [
  [-0.15, '#1e40af'],
  [-0.05, '#3b82f6'],
  [0.05, '#94a3b8'],
  [0.15, '#f59e0b'],
  [Number.POSITIVE_INFINITY, '#dc2626'],
];

export const sshAnomalyColor = (metres: number) =>
  ANOMALIES.find(([upTo]) => metres <= upTo)?.[1] ?? '#dc2626';

/** "+5.0 cm" */
export const anomalyText = (metres: number) =>
  `${metres >= 0 ? '+' : '-'}${formatNumber(Math.abs(metres * 100), 1)} cm`;

/** The current that balances the slope of the sea surface, from its two components. */
export const geostrophicCurrent = (eastMps: number, northMps: number) => ({
  speedKn: Math.hypot(eastMps, northMps) * KNOTS_PER_MPS,
  towards: Math.round(directionOf(eastMps, northMps)) % 360,
});

/** How much plankton there is, by the concentration of chlorophyll. */
interface Productivity {
  /** Upper bound in mg/m³. */
  below: number;
  colour: string;
  label: Text;
}

const PRODUCTIVITIES: readonly Productivity[] = [
  { below: 0.1, colour: '#1e3a5f', label: productivity.oligotrophic },
  { below: 0.3, colour: '#2563eb', label: productivity.low },
  { below: 1, colour: '#22c55e', label: productivity.moderate },
  { below: 3, colour: '#eab308', label: productivity.productive },
  { below: 10, colour: '#f97316', label: productivity.high },
  { below: Number.POSITIVE_INFINITY, colour: '#dc2626', label: productivity.bloom },
];

export const productivityOf = (chlorophyll: number) =>
  PRODUCTIVITIES.find(({ below }) => chlorophyll < below) ?? (PRODUCTIVITIES.at(-1) as Productivity);

/** "4.0e-3", "0.25", "1.0" */
export const chlorophyllText = (value: number) =>
  value < 0.01 ? value.toExponential(1) : formatNumber(value, value < 1 ? 2 : 1);
