import type { HeatwaveCategory } from './heatwaves';

export type HeatwaveColours = Readonly<Record<HeatwaveCategory, string>>;

/** Colours of marine heatwaves (MHW) by category, from moderate to extreme. */
export const MHW_CATEGORY_COLORS: HeatwaveColours = {
  1: '#fbbf24',
  2: '#fb923c',
  3: '#dc2626',
  4: '#7e22ce',
};

/** Colours for the red night filter, which leaves only brightness: the usual ones would look alike. */
export const NIGHT_COLOURS: HeatwaveColours = { 1: '#808080', 2: '#989898', 3: '#b0b0b0', 4: '#c8c8c8' };

/** The colour with an opacity of 0.35 to 0.8, by category. */
export const cellColour = (category: HeatwaveCategory, colours: HeatwaveColours) =>
  colours[category] +
  Math.round(255 * (0.35 + 0.15 * (category - 1)))
    .toString(16)
    .padStart(2, '0');
