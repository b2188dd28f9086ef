import type { HeatwaveCategory } from './heatwaves';

export const MHW_CATEGORY_COLORS: Readonly<Record<HeatwaveCategory, string>> = {
  1: '#fbbf24',
  2: '#fb923c',
  3: '#dc2626',
  4: '#7e22ce',
};

/** The hotter, the denser: 0.35 to 0.8. */
export const cellColour = (category: HeatwaveCategory) =>
  MHW_CATEGORY_COLORS[category] +
  Math.round(255 * (0.35 + 0.15 * (category - 1)))
    .toString(16)
    .padStart(2, '0');
