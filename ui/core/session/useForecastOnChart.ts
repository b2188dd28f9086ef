import { create } from 'zustand';
import type { Box } from '../../../common/sphere';

interface ForecastOnChart {
  area: Box | null;
  /** Of a passage that is routed through it. */
  passage: Box | null;
}

/** Where a forecast stands on the chart. What tells only of the climate leaves it free. */
export const useForecastOnChart = create<ForecastOnChart>()(() => ({ area: null, passage: null }));
