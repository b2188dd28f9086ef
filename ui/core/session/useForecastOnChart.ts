import { create } from 'zustand';
import type { Box } from '../../../common/sphere';

/** Where a forecast stands on the chart. What tells only of the climate leaves it free. */
export const useForecastOnChart = create<{ area: Box | null }>()(() => ({ area: null }));
