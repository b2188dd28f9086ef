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

/** A pressure in pascal, and when it was measured. */
export interface KeptPressure {
  at: number;
  pascal: number;
  /** The barometer: another one differs by some hectopascals. */
  source?: string | undefined;
}

/** What the barometer in use has shown, without one that it has replaced. */
export const ofOneBarometer = (history: readonly KeptPressure[]): readonly KeptPressure[] =>
  history.filter(({ source }) => source === history.at(-1)?.source);

const HOUR_MS = 3_600_000;
/** Weather reports tell a tendency over three hours. */
const TENDENCY_MS = 3 * HOUR_MS;
const KEPT_PRESSURES = 30;

/** Compares the present pressure with the oldest kept one. Only after an hour can it be called steady. */
export function pressureTrendSymbol(
  pressure: number | null,
  history: readonly KeptPressure[],
  now: number,
): PressureTrend {
  const [oldest] = history;
  const unknown: PressureTrend = { symbol: '', colour: '#94a3b8' };
  if (pressure === null || !oldest) return unknown;
  const changeHpa = (pressure - oldest.pascal) / 100;
  if (changeHpa > 1) return { symbol: '▲', colour: ORANGE };
  if (changeHpa < -1) return { symbol: '▼', colour: '#3b82f6' };
  return now - oldest.at >= HOUR_MS ? { symbol: '●', colour: GREEN } : unknown;
}

/** The pressures of the last three hours, one for every six minutes. */
export function withPressure(
  history: readonly KeptPressure[],
  pascal: number,
  now: number,
  source?: string,
): readonly KeptPressure[] {
  const last = history.at(-1);
  if (last && Math.abs(now - last.at) < TENDENCY_MS / KEPT_PRESSURES) return history;
  return [...history.filter(({ at }) => Math.abs(now - at) <= TENDENCY_MS), { at: now, pascal, source }];
}

/** How each kind of tank is painted. */
export const TANK_COLOURS: Readonly<Record<string, readonly [top: string, bottom: string]>> = {
  fuel: ['#f59e0b', '#d97706'],
  freshWater: [CYAN, '#0891b2'],
};
export const OTHER_TANK_COLOURS = [GREY, '#475569'] as const;
