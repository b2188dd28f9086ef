import { isHighContrastMap, isRedNight } from '../colourScales';

type Rgb = readonly [red: number, green: number, blue: number];

/** Land on a dark chart: the brighter of its two background colours. */
const LAND: Rgb = [31, 45, 58];
/** Sea on a light chart: the darker of its two background colours. */
const LIGHT_SEA: Rgb = [170, 211, 223];
/** Brightness of the land under the red filter of the night. */
const LAND_AT_NIGHT = 31;
const MIN_CONTRAST = 3;
/** Minimum brightness of a line under the red filter. Its contrast to the land is then about 3, as by day. White has 255. */
const MIN_RED = 194;

const rgbOf = (hex: string) =>
  [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16)) as unknown as Rgb;

/** Linear light of an sRGB component, as WCAG defines it for contrast. */
const linear = (part: number) => (part <= 10 ? part / 3295 : ((part / 255 + 0.055) / 1.055) ** 2.4);
const luminance = ([red, green, blue]: Rgb) =>
  0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);

const mixed = (over: Rgb, below: Rgb, opacity: number) =>
  over.map((part, i) => part * opacity + (below[i] ?? 0) * (1 - opacity)) as unknown as Rgb;

interface LineColour {
  colour: string;
  opacity: number;
}

/** Raises the opacity of a line until it has enough contrast to the chart. */
function legibleByDay({ colour, opacity }: LineColour): LineColour {
  const lineRgb = rgbOf(colour);
  const background = isHighContrastMap() ? LIGHT_SEA : LAND;
  const contrastWith = (lineOpacity: number) => {
    const luminances = [luminance(mixed(lineRgb, background, lineOpacity)), luminance(background)];
    return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05);
  };
  let newOpacity = opacity;
  while (newOpacity < 1 && contrastWith(newOpacity) < MIN_CONTRAST)
    newOpacity = Math.min(1, newOpacity + 0.05);
  return { colour, opacity: newOpacity };
}

/** Brightens a line for the night mode's red filter. The filter makes blue and green dark, so they are mixed with white. */
function legibleAtNight({ colour, opacity }: LineColour): LineColour {
  const lineRgb = rgbOf(colour);
  const [red, green, blue] = lineRgb;
  const brightness = 0.7 * red + 0.15 * green + 0.15 * blue; // as the filter computes it
  const newOpacity = Math.max(opacity, (MIN_RED - LAND_AT_NIGHT) / (255 - LAND_AT_NIGHT));
  const minBrightness = (MIN_RED - LAND_AT_NIGHT * (1 - newOpacity)) / newOpacity;
  const whiteShare = brightness >= minBrightness ? 0 : (minBrightness - brightness) / (255 - brightness);
  const newRgb = mixed([255, 255, 255], lineRgb, whiteShare).map(Math.round);
  return { colour: `rgb(${newRgb.join(' ')})`, opacity: newOpacity };
}

/** Cache of adjusted colours. It needs no limit, because the program has only a few different lines. */
const cachedLines = new Map<string, LineColour>();

/** Colours darker than the chart are only used for casings and outlines, which should stay dark. */
const isCasing = (colour: string) => luminance(rgbOf(colour)) < luminance(LAND);

/**
 * Adjusts the colour and opacity of a line so that it has enough contrast on the current chart, by day and under the
 * night mode's red filter.
 */
export function legibleLine(colour: string, opacity: number): LineColour {
  if (!/^#[\da-f]{6}$/i.test(colour) || isCasing(colour)) return { colour, opacity };
  const isNight = isRedNight() && !isHighContrastMap();
  const key = `${colour} ${opacity} ${isNight} ${isHighContrastMap()}`;
  const line = cachedLines.get(key) ?? (isNight ? legibleAtNight : legibleByDay)({ colour, opacity });
  cachedLines.set(key, line);
  return line;
}
