import { useContext } from 'react';
import { isHighContrastMap } from '../../core/map/colourScales';
import { RedNight, useLightChart } from '../../core/map/useLightChart';
import { type HeatwaveColours, MHW_CATEGORY_COLORS, NIGHT_COLOURS } from './heatwaveColours';

/** The colours of the categories on the chart as it is drawn now, by day or night. */
export function useHeatwaveColours(): HeatwaveColours {
  const isNight = useContext(RedNight);
  const isLight = useLightChart() || isHighContrastMap(); // high contrast is asked for apart, as the legend lies outside the chart
  return isNight && !isLight ? NIGHT_COLOURS : MHW_CATEGORY_COLORS;
}
