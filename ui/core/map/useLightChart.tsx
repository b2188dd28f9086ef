import { createContext, useContext } from 'react';
import type { MapStyle } from './baseMaps';

/** The chart tells what it is drawn on. */
export const LightChart = createContext(false);

/** Whether the chart has a light ground, for colours that must stand out on it. */
export const useLightChart = () => useContext(LightChart);

/** The base map that the chart lies on, for a second chart beside it. */
export const ChartGround = createContext<MapStyle>('dark');

/** Whether the window lies below the red filter of the night, for a chart whose colours would be lost in it. */
export const RedNight = createContext(false);
