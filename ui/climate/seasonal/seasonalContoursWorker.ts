import { serveCalls } from '../../core/workerCalls';
import type { SeasonalVariable } from './seasonal';
import { type SeasonalContour, seasonalAnomalyContours } from './seasonalContours';
import type { SeasonalField } from './seasonalField';

export interface ContourInput {
  field: SeasonalField;
  variable: SeasonalVariable;
}

serveCalls(
  ({ field, variable }: ContourInput): SeasonalContour[] => seasonalAnomalyContours(field, variable),
  (contours) => contours.flatMap(({ rings }) => rings.map(({ buffer }) => buffer)),
);
