import { create } from 'zustand';
import type { Box } from '../../../common/sphere';

interface ForecastOnChart {
  /** Area that the forecast covers with its arrows and figures. */
  area: Box | null;
  /** Area of the weather-routed passage. */
  passage: Box | null;
  /** Whether wind moves over the whole chart. */
  isWindMoving: boolean;
}

/** The areas of the chart where forecast weather is drawn. Wind roses are left out there. */
export const useForecastOnChart = create<ForecastOnChart>()(() => ({
  area: null,
  passage: null,
  isWindMoving: false,
}));
