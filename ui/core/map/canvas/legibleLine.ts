import { isHighContrastMap, isRedNight } from '../colourScales';

type Rgb = readonly [red: number, green: number, blue: number];

/** The lighter ground of a dark chart, and the same under the night's tokens. */
const LAND: Rgb = [31, 45, 58];
/** The darker ground of a light chart. */
const LIGHT_SEA: Rgb = [170, 211, 223];
const LAND_AT_NIGHT = 31;
const LEAST_CONTRAST = 3;
/** So bright must a line be below the red filter to have twice the land's light there. White has 255. */
const LEAST_RED = 194;

const rgbOf = (hex: string) =>
  [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as unknown as Rgb;

const linear = (part: number) => (part <= 10 ? part / 3295 : ((part / 255 + 0.055) / 1.055) ** 2.4);
const luminance = ([red, green, blue]: Rgb) =>
  0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);

const mixed = (over: Rgb, below: Rgb, opacity: number) =>
  over.map((part, i) => part * opacity + (below[i] ?? 0) * (1 - opacity)) as unknown as Rgb;

interface LineColour {
  colour: string;
  opacity: number;
}

/** By day a faint line becomes as dense as it needs to be seen. */
function byDay({ colour, opacity }: LineColour): LineColour {
  const own = rgbOf(colour);
  const ground = isHighContrastMap() ? LIGHT_SEA : LAND;
  const contrast = (dense: number) => {
    const light = [luminance(mixed(own, ground, dense)), luminance(ground)];
    return (Math.max(...light) + 0.05) / (Math.min(...light) + 0.05);
  };
  let dense = opacity;
  while (dense < 1 && contrast(dense) < LEAST_CONTRAST) dense = Math.min(1, dense + 0.05);
  return { colour, opacity: dense };
}

/** In the red night only brightness is left of a colour: blue and green ones become lighter. */
function atNight({ colour, opacity }: LineColour): LineColour {
  const own = rgbOf(colour);
  const red = 0.7 * own[0] + 0.15 * own[1] + 0.15 * own[2];
  const dense = Math.max(opacity, (LEAST_RED - LAND_AT_NIGHT) / (255 - LAND_AT_NIGHT));
  const wanted = (LEAST_RED - LAND_AT_NIGHT * (1 - dense)) / dense;
  const white = red >= wanted ? 0 : (wanted - red) / (255 - red);
  return { colour: `rgb(${mixed([255, 255, 255], own, white).map(Math.round).join(' ')})`, opacity: dense };
}

const known = new Map<string, LineColour>();

/** Darker than the chart are casings, and outlines that part a mark from what lies below. */
const partsOnly = (colour: string) => luminance(rgbOf(colour)) < luminance(LAND);

/** How a line of the sailor's, thin or faint as it may be, is seen by day, and on a dark chart in the red night. */
export function legibleLine(colour: string, opacity: number): LineColour {
  if (!/^#[\da-f]{6}$/i.test(colour) || partsOnly(colour)) return { colour, opacity };
  const isNight = isRedNight() && !isHighContrastMap();
  const key = `${colour} ${opacity} ${isNight} ${isHighContrastMap()}`;
  const line = known.get(key) ?? (isNight ? atNight : byDay)({ colour, opacity });
  known.set(key, line);
  return line;
}
