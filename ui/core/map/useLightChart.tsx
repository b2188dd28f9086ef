import { createContext, useContext } from 'react';
import { baseMapFor, type MapStyle } from './baseMaps';

/** The chart tells what it is drawn on. */
export const ChartStyle = createContext<MapStyle>('dark');

/** For charts that have colours of their own for each ground. */
export const useChartStyle = () => useContext(ChartStyle);

/** Whether the chart has a light ground, for colours that must stand out on it. */
export const useLightChart = () => baseMapFor(useChartStyle()).light;
