import { isHighContrastMap, isRedNight } from '../../core/map/colourScales';
import { SEASONAL_CONTOUR_LEVELS, type SeasonalVariable } from './seasonal';

const SEASONAL_CONTOUR_COLORS: Readonly<Record<SeasonalVariable, { above: string; below: string }>> = {
  wind: { above: '220 38 38', below: '22 163 74' },
  sst: { above: '220 38 38', below: '37 99 235' },
  mslp: { above: '37 99 235', below: '249 115 22' },
};
/**
 * Colour of all contours on a dark chart under the red night filter. There only the edge shows the sign of the anomaly: solid
 * above the usual value, dashed below.
 */
const AT_NIGHT = '190 190 190';
const USUAL = '148 163 184';

/** Legend colour for near-normal values. */
export const seasonalNormalSwatch = (isNight: boolean) => `rgb(${USUAL} / ${isNight ? 0.25 : 0.6})`;

/** Legend colour for more or less than usual. At night both are grey, as on the chart. */
export const seasonalLegendColor = (variable: SeasonalVariable, side: 'above' | 'below', isNight: boolean) =>
  `rgb(${isNight ? AT_NIGHT : SEASONAL_CONTOUR_COLORS[variable][side]} / 0.7)`;

/**
 * How a contour is drawn: the larger the anomaly, the more opaque. Negative ones have a dashed edge, so that the sign
 * doesn't depend on colour alone.
 */
export function seasonalContourStyle(variable: SeasonalVariable, level: number) {
  if (level === 0) return { fill: `rgb(${USUAL} / 0.25)`, line: 'transparent', dash: [] };
  const isNight = isRedNight() && !isHighContrastMap();
  const colour = isNight ? AT_NIGHT : SEASONAL_CONTOUR_COLORS[variable][level > 0 ? 'above' : 'below'];
  const share = Math.min(1, Math.abs(level) / (SEASONAL_CONTOUR_LEVELS[variable].at(-1) ?? 1));
  return {
    fill: `rgb(${colour} / ${0.18 + 0.42 * share})`,
    line: `rgb(${colour} / ${0.7 + 0.3 * share})`,
    dash: level < 0 ? [5, 4] : [],
  };
}
