import { answerCalls } from '../../core/workerCalls';
import type { SeasonalForecast } from './seasonal';
import { seasonalAnomalyContours } from './seasonalContours';

export interface ContourQuestion {
  forecast: SeasonalForecast;
  month: number;
}

answerCalls(({ forecast, month }: ContourQuestion) => seasonalAnomalyContours(forecast, month));
