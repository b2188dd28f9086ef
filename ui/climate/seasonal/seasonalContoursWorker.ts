import { serveCalls } from '../../core/workerCalls';
import type { SeasonalVariable } from './seasonal';
import { type SeasonalContour, seasonalAnomalyContours } from './seasonalContours';
import type { SeasonalField } from './seasonalField';

// Web worker that computes the contours for `SeasonalForecastOverlay`, and returns their coordinates without copying them.

export interface ContourInput {
  field: SeasonalField;
  variable: SeasonalVariable;
}

serveCalls(
  ({ field, variable }: ContourInput): SeasonalContour[] => seasonalAnomalyContours(field, variable),
  (contours) => contours.flatMap(({ rings }) => rings.map(({ buffer }) => buffer)),
);
