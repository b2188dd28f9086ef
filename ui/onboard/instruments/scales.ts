/** The colours that tell a good reading from one to act on. An unknown one is grey. */

interface Band {
  below: number;
  colour: string;
}

const colourIn = (bands: readonly Band[], rest: string, unknown: string) => (value: number | null) =>
  value === null ? unknown : (bands.find(({ below }) => value < below)?.colour ?? rest);

const RED = '#ef4444';
const ORANGE = '#f97316';
const YELLOW = '#eab308';
const GREEN = '#22c55e';
const CYAN = '#22d3ee';
const GREY = '#64748b';

/** The colour for a wind speed in knots. */
export const windColor = colourIn(
  [
    { below: 4, colour: CYAN },
    { below: 11, colour: '#4ade80' },
    { below: 22, colour: '#facc15' },
    { below: 34, colour: ORANGE },
  ],
  RED,
  '#94a3b8',
);

/** Water under the keel of a boat that draws `keelM`: what lies below each bound, shallowest first. */
export const depthBands = (keelM: number): readonly Band[] => [
  { below: keelM, colour: RED },
  { below: 2 * keelM, colour: ORANGE },
  { below: 3 * keelM, colour: YELLOW },
];

export const depthColor = (depthM: number | null, keelM: number) =>
  colourIn(depthBands(keelM), CYAN, GREY)(depthM);

/** The colour for a charge from 0 to 1. */
export const batterySocColor = colourIn(
  [
    { below: 0.2, colour: RED },
    { below: 0.4, colour: ORANGE },
    { below: 0.6, colour: YELLOW },
  ],
  GREEN,
  GREY,
);

/** The colour for a battery's volts. */
export const batteryVoltageState = colourIn(
  [
    { below: 11.5, colour: RED },
    { below: 12.2, colour: ORANGE },
  ],
  GREEN,
  GREY,
);

export interface PressureTrend {
  symbol: '' | '▲' | '▼' | '●';
  colour: string;
}

/** Compares the present pressure with the oldest kept one, in pascal. */
export function pressureTrendSymbol(pressure: number | null, history: readonly number[]): PressureTrend {
  const [oldest] = history;
  if (pressure === null || oldest === undefined || history.length < 2)
    return { symbol: '', colour: '#94a3b8' };
  const changeHpa = (pressure - oldest) / 100;
  if (changeHpa > 1) return { symbol: '▲', colour: ORANGE };
  return changeHpa < -1 ? { symbol: '▼', colour: '#3b82f6' } : { symbol: '●', colour: GREEN };
}

const KEPT_PRESSURES = 30;

/** Appends the present pressure when it differs noticeably from the last one. */
export function withPressure(history: readonly number[], pressure: number | null): readonly number[] {
  const last = history.at(-1);
  if (pressure === null || (last !== undefined && Math.abs(pressure - last) <= 1)) return history;
  return [...history, pressure].slice(-KEPT_PRESSURES);
}

/** How each kind of tank is painted. */
export const TANK_COLOURS: Readonly<Record<string, readonly [top: string, bottom: string]>> = {
  fuel: ['#f59e0b', '#d97706'],
  freshWater: [CYAN, '#0891b2'],
};
export const OTHER_TANK_COLOURS = [GREY, '#475569'] as const;
