import { useContext } from 'react';
import { isHighContrastMap } from '../../core/map/colourScales';
import { RedNight, useLightChart } from '../../core/map/useLightChart';
import { COLOURS_AT_NIGHT, type HeatwaveColours, MHW_CATEGORY_COLORS } from './heatwaveColours';

export function useHeatwaveColours(): HeatwaveColours {
  const isNight = useContext(RedNight);
  const isLight = useLightChart() || isHighContrastMap(); // a legend lies outside the chart
  return isNight && !isLight ? COLOURS_AT_NIGHT : MHW_CATEGORY_COLORS;
}
