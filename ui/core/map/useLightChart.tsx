import { createContext, useContext } from 'react';
import type { MapStyle } from './baseMaps';

/** Whether the base map is light. The chart provides it for its layers. */
export const LightChart = createContext(false);

/** Whether the base map is light, for colours that must stand out on it. */
export const useLightChart = () => useContext(LightChart);

/** The style of the base map, for a second chart that should look the same. */
export const ChartGround = createContext<MapStyle>('dark');

/** Whether the window is under the red filter of the night mode, in which colours differ only in brightness. */
export const RedNight = createContext(false);
