import { useContext } from 'react';
import { isHighContrastMap } from '../../core/map/colourScales';
import { RedNight, useLightChart } from '../../core/map/useLightChart';
import { type HeatwaveColours, MHW_CATEGORY_COLORS, NIGHT_COLOURS } from './heatwaveColours';

/** The colours of the categories on the chart as it is drawn now, by day or night. */
export function useHeatwaveColours(): HeatwaveColours {
  const isNight = useContext(RedNight);
  // In the legend `useLightChart` is always false, since it only works within the chart.
  const isLight = useLightChart() || isHighContrastMap();
  return isNight && !isLight ? NIGHT_COLOURS : MHW_CATEGORY_COLORS;
}
