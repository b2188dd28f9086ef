// The colours of readings, from good to dangerous, and the trend of the barometer. Unknown readings are grey.

interface Band {
  below: number;
  colour: string;
}

/** Returns a function that returns the colour for a value. Values above all bands get the colour `above`. */
const colourIn = (bands: readonly Band[], above: string, unknown: string) => (value: number | null) =>
  value === null ? unknown : (bands.find(({ below }) => value < below)?.colour ?? above);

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

/** The colours of depths for a boat with this draft, the shallowest first. */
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

/** The colour for the voltage of a 12 V battery. */
export const batteryVoltageState = colourIn(
  [
    { below: 11.5, colour: RED },
    { below: 12.2, colour: ORANGE },
  ],
  GREEN,
  GREY,
);

export interface TrendMark {
  symbol: '' | '▲' | '▼' | '●';
  colour: string;
}

/** An air pressure, and when it was measured. */
export interface PressureSample {
  timeMs: number;
  pascal: number;
  /** Identifies the barometer. Two barometers can differ by some hectopascals. */
  source?: string | undefined;
}

/** The samples of the barometer in use, without those of one that it has replaced. */
export const ofOneBarometer = (history: readonly PressureSample[]): readonly PressureSample[] =>
  history.filter(({ source }) => source === history.at(-1)?.source);

const HOUR_MS = 3_600_000;
/** Pressure tendencies are given over three hours, as in weather reports. */
const TENDENCY_MS = 3 * HOUR_MS;
const MAX_SAMPLES = 30;

/** Returns the trend from the oldest sample to the current pressure. It counts as steady only after an hour. */
export function pressureTrendSymbol(
  pressure: number | null,
  history: readonly PressureSample[],
  now: number,
): TrendMark {
  const [oldest] = history;
  const unknown: TrendMark = { symbol: '', colour: '#94a3b8' };
  if (pressure === null || !oldest) return unknown;
  const changeHpa = (pressure - oldest.pascal) / 100;
  if (changeHpa > 1) return { symbol: '▲', colour: ORANGE };
  if (changeHpa < -1) return { symbol: '▼', colour: '#3b82f6' };
  return now - oldest.timeMs >= HOUR_MS ? { symbol: '●', colour: GREEN } : unknown;
}

/** Returns the samples of the last three hours. Adds the new one if the last one is at least six minutes old. */
export function withPressure(
  history: readonly PressureSample[],
  pascal: number,
  now: number,
  source?: string,
): readonly PressureSample[] {
  const last = history.at(-1);
  if (last && Math.abs(now - last.timeMs) < TENDENCY_MS / MAX_SAMPLES) return history;
  return [
    ...history.filter(({ timeMs }) => Math.abs(now - timeMs) <= TENDENCY_MS),
    { timeMs: now, pascal, source },
  ];
}

/** The gradient of each kind of tank. */
export const TANK_COLOURS: Readonly<Record<string, readonly [top: string, bottom: string]>> = {
  fuel: ['#f59e0b', '#d97706'],
  freshWater: [CYAN, '#0891b2'],
};
export const OTHER_TANK_COLOURS = [GREY, '#475569'] as const;
