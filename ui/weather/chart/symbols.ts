import { RAD } from '../../../common/angles';
import { formatWithUnit } from '../../core/i18n/format';
import {
  isHighContrastMap,
  nightMarkColour,
  pressureColor,
  pressureTendencyClass,
  pressureTendencyColor,
  waveHeightColor,
  windSpeedColor,
} from '../../core/map/colourScales';
import type { DailyMarine } from '../../core/net/forecastPoint';
import { windBarbSvg } from '../wind';

/** HTML of a symbol, with its size in pixels. It is centred on its place. */
export interface ChartSymbol {
  html: string;
  width: number;
  height: number;
}

/** A size for each range of grid steps: from 10 degrees, from 5, from 2, from 0.5, and below 0.5. */
type Sizes<T> = readonly [from10: T, from5: T, from2: T, from05: T, below05: T];

/** Chooses a size by the grid's step: fine grids are drawn on a chart that is zoomed in, with larger symbols. */
export function sizeForStep<T>([from10, from5, from2, from05, below05]: Sizes<T>, stepDeg: number): T {
  if (stepDeg >= 10) return from10;
  if (stepDeg >= 5) return from5;
  if (stepDeg >= 2) return from2;
  return stepDeg >= 0.5 ? from05 : below05;
}

// Sizes of the symbols in pixels.
export const BARB_SIZES: Sizes<number> = [36, 42, 50, 56, 64];
export const ARROW_SIZES: Sizes<number> = [16, 20, 24, 28, 32];
export const PRESSURE_WIDTHS: Sizes<number> = [44, 50, 56, 62, 68];
export const WAVE_SIZES: Sizes<number> = [64, 76, 88, 100, 112];

/** Outline colour that keeps figures readable on the chart. */
const halo = () => (isHighContrastMap() ? '#ffffff' : '#0a1628');

const square = (size: number, html: string): ChartSymbol => ({ html, width: size, height: size });

export function windBarbIcon(
  speed: number,
  fromDeg: number,
  gust: number,
  size: number,
  isSouth: boolean,
): ChartSymbol {
  return square(size, windBarbSvg(speed, fromDeg, gust, size, isSouth));
}

/**
 * Shapes of the arrow by wind speed, as fractions of the symbol's size. Each colour has its own shape, for colour-blind
 * sailors. The colour of the strongest winds has two, so that a storm doesn't look like a gale.
 */
const ARROW_STEPS = [
  { below: 10, length: 0.46, shaft: 0.07, head: 0.34 },
  { below: 17, length: 0.6, shaft: 0.12, head: 0.36 },
  { below: 28, length: 0.74, shaft: 0.17, head: 0.42 },
  { below: 48, length: 0.86, shaft: 0.24, head: 0.5 },
  { below: Number.POSITIVE_INFINITY, length: 1, shaft: 0.42, head: 0.74 },
];
const HEAD_LENGTH = 0.34;

/** An arrow that flies with the wind. It is longer and thicker in a stronger wind. */
export function windArrowIcon(speed: number, fromDeg: number, size: number): ChartSymbol {
  const step = ARROW_STEPS.find(({ below }) => speed < below) ?? ARROW_STEPS[0];
  const { length = 0, shaft = 0, head = 0 } = step ?? {};
  const tip = (1 - length) / 2;
  const side = (head - shaft) / 2;
  const outline = `M.5 ${tip}l${head / 2} ${HEAD_LENGTH}h${-side}V${1 - tip}h${-shaft}V${tip + HEAD_LENGTH}h${-side}Z`;
  return square(
    size,
    `<svg width="${size}" height="${size}" viewBox="0 0 1 1" fill="${nightMarkColour(windSpeedColor(speed))}"><path d="${outline}" transform="rotate(${fromDeg + 180} .5 .5)"/></svg>`,
  );
}

/** A box with the pressure in hPa, and the change over three hours if known. */
export function pressureIcon(hPa: number, change3h: number | null, width: number): ChartSymbol {
  const height = Math.round(width * 0.64);
  const tendency = pressureTendencyClass(change3h ?? 0);
  const colour = tendency === 'steady' ? pressureColor(hPa, false) : pressureTendencyColor(tendency);
  const isFast = tendency === 'falling_storm' || tendency === 'falling_fast';
  const change =
    change3h === null
      ? ''
      : `<small style="color:${pressureTendencyColor(tendency)}">${change3h >= 0 ? '+' : ''}${change3h}/3h</small>`;
  const arrow =
    tendency === 'steady' ? '' : `<i data-falls="${(change3h ?? 0) < 0}" data-fast="${isFast}"></i>`;
  return {
    html: `<div class="pressure-box face" data-tendency="${tendency}" style="--trend:${colour}"><b>${Math.round(hPa)}</b>${change}${arrow}</div>`,
    width,
    height,
  };
}

/** "?" where the worst of a day is unknown: no symbol would mean a calm. */
export const unknownIcon = (): ChartSymbol => square(24, '<b class="unknown-weather">?</b>');

/** Arcs for wave crests, more for higher waves, with a pointer to where they run. Their height is written below. */
export function waveArrowIcon(sea: DailyMarine, size: number): ChartSymbol {
  const height = sea.waveHeight ?? 0;
  const c = size / 2;
  const u = size / 2 - 8;
  const crests = Math.min(4, Math.max(1, Math.ceil(height)));
  const arcs = Array.from({ length: crests }, (_, k) => {
    const radius = (0.3 + 0.22 * k) * u;
    return `<path d="M${c - radius} ${c}a${radius} ${radius} 0 0 1 ${2 * radius} 0" stroke-width="${4 - 0.6 * k}" opacity="${1 - 0.2 * k}"/>`;
  });
  const pointer = `<path class="wave-pointer" d="M${c} ${c - 0.5 * u - 6}l8 14h-5V${c}h-6v${8 - 0.5 * u}h-5Z"/>`;
  const rotated =
    sea.waveDirection === null
      ? ''
      : `<g transform="rotate(${sea.waveDirection + 180} ${c} ${c})">${arcs.join('')}${pointer}</g>`;
  const swell = sea.swellHeight ?? 0;
  const ring =
    swell > 0.3
      ? `<circle cx="${c}" cy="${c}" r="${u}" stroke="${waveHeightColor(swell)}" stroke-width="1" stroke-dasharray="3 5" opacity=".4"/>`
      : '';
  const text = `<text x="${c}" y="${size - 2}" font-size="${size > 64 ? 18 : 16}">${formatWithUnit(height, 'm', 1)}</text>`;
  return square(
    size,
    `<svg class="wave-symbol" width="${size}" height="${size}" fill="none" stroke="${nightMarkColour(waveHeightColor(height))}" stroke-width="2" stroke-linecap="round" style="--wave:${nightMarkColour(waveHeightColor(height))};--halo:${halo()}">${ring}${rotated}${text}</svg>`,
  );
}

const SYSTEM_COLOURS = { windWaves: '#fb923c', swell: '#60a5fa', swell2: '#38bdf8' };
const LOWEST_SYSTEM_M = 0.2;

/** An arrow for wind waves and each swell, pointing to where they run; null if there are none to draw. */
export function swellDecompositionIcon(sea: DailyMarine): ChartSymbol | null {
  const size = 150;
  const c = size / 2;
  const systems = [
    {
      colour: SYSTEM_COLOURS.windWaves,
      height: sea.windWaveHeight,
      from: sea.windWaveDirection,
      period: sea.windWavePeriod,
    },
    {
      colour: SYSTEM_COLOURS.swell,
      height: sea.swellHeight,
      from: sea.swellDirection,
      period: sea.swellPeriod,
    },
    {
      colour: SYSTEM_COLOURS.swell2,
      height: sea.secondarySwellHeight,
      from: sea.secondarySwellDirection,
      period: sea.secondarySwellPeriod,
    },
  ].filter(({ height, from }) => (height ?? 0) > LOWEST_SYSTEM_M && from !== null);
  if (systems.length === 0) return null;
  const arrows = systems.map(({ colour, height, from, period }) => {
    const length = Math.min(69, 22 + 16 * (height ?? 0));
    const towards = (from ?? 0) + 180;
    const rad = towards * RAD;
    // The period is written at the tail of the arrow.
    const x = c - 16 * Math.sin(rad);
    const y = c + 16 * Math.cos(rad) + 4;
    return `<g stroke="${colour}" fill="${colour}" opacity=".85">
      <path transform="rotate(${towards} ${c} ${c})" d="M${c} ${c}V${c - length + 8}m-5 2l5 -10 5 10Z" stroke-width="2.5"/>
      ${period ? `<text x="${x}" y="${y}">${formatWithUnit(period, 's', 0)}</text>` : ''}
    </g>`;
  });
  const heights = systems
    .map(({ colour, height }) => `<tspan fill="${colour}">${formatWithUnit(height ?? 0, 'm')}</tspan>`)
    .join(' ');
  return square(
    size,
    `<svg class="wave-systems" width="${size}" height="${size}" style="--halo:${halo()}">${arrows.join('')}<text x="${c}" y="${c + 40}">${heights}</text></svg>`,
  );
}
