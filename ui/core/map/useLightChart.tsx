import { createContext, useContext } from 'react';

/** The chart tells what it is drawn on. */
export const LightChart = createContext(false);

/** Whether the chart has a light ground, for colours that must stand out on it. */
export const useLightChart = () => useContext(LightChart);
