import type { Text } from '../i18n/texts';

/** The same wind, sea and pressure have the same colour everywhere: bright on dark charts, dark on light ones. */

interface Band {
  /** The band reaches up to here. */
  below: number;
  bright: string;
  dark: string;
}

/** Knots. */
const WIND: readonly Band[] = [
  { below: 10, bright: '#4ade80', dark: '#065f46' },
  { below: 17, bright: '#fbbf24', dark: '#92400e' },
  { below: 28, bright: '#fb923c', dark: '#9a3412' },
  { below: Number.POSITIVE_INFINITY, bright: '#f87171', dark: '#7f1d1d' },
];

/** Metres. */
const WAVES: readonly Band[] = [
  { below: 1, bright: '#4ade80', dark: '#065f46' },
  { below: 2, bright: '#fbbf24', dark: '#92400e' },
  { below: 3.5, bright: '#fb923c', dark: '#9a3412' },
  { below: Number.POSITIVE_INFINITY, bright: '#f87171', dark: '#7f1d1d' },
];

/** Hectopascals. */
const PRESSURE: readonly Band[] = [
  { below: 1000, bright: '#f87171', dark: '#7f1d1d' },
  { below: 1013, bright: '#f59e0b', dark: '#92400e' },
  { below: 1025, bright: '#a78bfa', dark: '#5b21b6' },
  { below: Number.POSITIVE_INFINITY, bright: '#60a5fa', dark: '#1e3a8a' },
];

let highContrast = false;

/** On for charts with a light ground. A layer that keeps drawn symbols keeps them apart by this. */
export function setHighContrastMap(on: boolean) {
  highContrast = on;
}
export const isHighContrastMap = () => highContrast;

let redNight = false;

/** On below the red filter of the night, which leaves only the brightness of a colour. */
export function setRedNight(on: boolean) {
  redNight = on;
}
export const isRedNight = () => redNight;

function colourOf(scale: readonly Band[], value: number, dark: boolean): string {
  const band = scale.find(({ below }) => value < below) ?? (scale.at(-1) as Band);
  return dark ? band.dark : band.bright;
}

/** For the chart as it is now; `dark` is false for values in a panel or tooltip, which has its own ground. */
export const windSpeedColor = (windKn: number, dark = highContrast) => colourOf(WIND, windKn, dark);
/** For marks that aren't drawn on a canvas: in the red night of a dark chart they are as bright as text, whatever their scale. */
export const nightMarkColour = (colour: string) => (highContrast ? colour : `var(--night-mark, ${colour})`);
export const waveHeightColor = (heightM: number, dark = highContrast) => colourOf(WAVES, heightM, dark);
export const pressureColor = (pressureHpa: number, dark = highContrast) =>
  colourOf(PRESSURE, pressureHpa, dark);

const TENDENCIES = {
  falling_storm: {
    colour: '#ef4444',
    arrow: '↓↓',
    text: ['Rapid fall — storm imminent', 'Chute rapide — tempête imminente'],
  },
  falling_fast: {
    colour: '#f97316',
    arrow: '↓',
    text: ['Fast falling — bad weather likely', 'Forte baisse — mauvais temps probable'],
  },
  falling: {
    colour: '#fbbf24',
    arrow: '↘',
    text: ['Falling — change coming', 'En baisse — le temps change'],
  },
  rising_fast: {
    colour: '#34d399',
    arrow: '↑',
    text: ['Fast rising — clearing', 'Forte hausse — éclaircies'],
  },
  rising: { colour: '#60a5fa', arrow: '↗', text: ['Rising — improving', 'En hausse — amélioration'] },
  steady: { colour: '#94a3b8', arrow: '→', text: ['Steady', 'Stable'] },
} satisfies Record<string, { colour: string; arrow: string; text: Text }>;

export type PressureTendency = keyof typeof TENDENCIES;

/** From the change over three hours, in hectopascals. */
export function pressureTendencyClass(change: number): PressureTendency {
  if (change <= -6) return 'falling_storm';
  if (change <= -3) return 'falling_fast';
  if (change <= -1) return 'falling';
  if (change >= 3) return 'rising_fast';
  if (change >= 1) return 'rising';
  return 'steady';
}

export const pressureTendencyColor = (tendency: PressureTendency) => TENDENCIES[tendency].colour;
export const pressureTendencyArrow = (tendency: PressureTendency) => TENDENCIES[tendency].arrow;
export const pressureTendencyText = (tendency: PressureTendency) => TENDENCIES[tendency].text;
