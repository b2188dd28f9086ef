import type { Text } from '../i18n/texts';

/** The colour scales for wind, waves and pressure: bright on dark charts, dark on light ones. */

interface Band {
  /** Upper limit, exclusive. */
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

// Set by the chart during its rendering, before any layer is drawn. Both apply to the whole window.
let isHighContrast = false;
let isNight = false;

/**
 * Sets whether the base map is light, and so needs dark colours. A layer that caches symbols needs separate caches for light and
 * dark maps.
 */
export function setHighContrastMap(on: boolean) {
  isHighContrast = on;
}
export const isHighContrastMap = () => isHighContrast;

/** Sets whether the window is under the red filter of the night mode, in which colours differ only in brightness. */
export function setRedNight(on: boolean) {
  isNight = on;
}
export const isRedNight = () => isNight;

function colourOf(scale: readonly Band[], value: number, dark: boolean): string {
  const band = scale.find(({ below }) => value < below) ?? (scale.at(-1) as Band);
  return dark ? band.dark : band.bright;
}

/**
 * The colour of a wind speed on the current chart. Pass `false` for `dark` in a panel or tooltip, whose background doesn't
 * depend on the chart. The same holds for the functions below.
 */
export const windSpeedColor = (windKn: number, dark = isHighContrast) => colourOf(WIND, windKn, dark);
export const waveHeightColor = (heightM: number, dark = isHighContrast) => colourOf(WAVES, heightM, dark);
export const pressureColor = (pressureHpa: number, dark = isHighContrast) =>
  colourOf(PRESSURE, pressureHpa, dark);

/** CSS colour for a mark drawn as HTML or SVG. On a dark chart in night mode, the mark is as bright as text. */
export const nightMarkColour = (colour: string) => (isHighContrast ? colour : `var(--night-mark, ${colour})`);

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

/** Classifies a change of pressure over three hours, in hectopascals. */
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
