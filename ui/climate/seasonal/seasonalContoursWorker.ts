import { serveCalls } from '../../core/workerCalls';
import type { SeasonalVariable } from './seasonal';
import { type SeasonalContour, seasonalAnomalyContours } from './seasonalContours';
import type { SeasonalField } from './seasonalField';

export interface ContourQuestion {
  field: SeasonalField;
  variable: SeasonalVariable;
}

serveCalls(
  ({ field, variable }: ContourQuestion): SeasonalContour[] => seasonalAnomalyContours(field, variable),
  (contours) => contours.flatMap(({ rings }) => rings.map(({ buffer }) => buffer)),
);
