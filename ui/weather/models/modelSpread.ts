import { angleBetween, directionOf, RAD } from '../../../common/angles';
import type { ModelComparison, ModelField, ModelSeries } from './modelComparison';

/** Statistics over the models that have a value. */
export interface SpreadStats {
  min: number;
  max: number;
  mean: number;
  /** Difference between `max` and `min`. */
  spread: number;
  /** Number of models that have a value. */
  count: number;
}

/** The models' agreement at one hour. Fields are null if no model has a value. */
export interface ModelSpreadRow {
  time: number;
  wind: SpreadStats | null;
  gust: SpreadStats | null;
  pressure: SpreadStats | null;
  /** The mean direction, and the largest deviation of a model from it. */
  windDir: { mean: number; spread: number } | null;
  /** From 0 to 1; null unless several models have wind and pressure. */
  confidence: number | null;
}

/** Statistics of some values; null without any. */
export function modelSpreadStats(values: readonly number[]): SpreadStats | null {
  if (values.length === 0) return null;
  const min = Math.min(...values);
  const max = Math.max(...values);
  const mean = values.reduce((sum, value) => sum + value, 0) / values.length;
  return { min, max, mean, spread: max - min, count: values.length };
}

/** The mean of directions, and the largest deviation from it. */
export function circularSpread(directions: readonly number[]): { mean: number; spread: number } | null {
  if (directions.length === 0) return null;
  const sum = (component: (rad: number) => number) =>
    directions.reduce((total, deg) => total + component(deg * RAD), 0);
  const mean = directionOf(sum(Math.sin), sum(Math.cos));
  const deviations = directions.map((deg) => angleBetween(deg, mean));
  return { mean, spread: Math.max(...deviations) };
}

/** The confidence is 0 when both differences reach these values. */
const NO_CONFIDENCE = { windKn: 20, pressureHpa: 10 };

/** Confidence from 0 to 1 by the differences of wind and pressure between the models. */
export function modelAgreementConfidence(windSpreadKn: number, pressureSpreadHpa: number): number {
  const wind = Math.max(0, 1 - windSpreadKn / NO_CONFIDENCE.windKn);
  const pressure = Math.max(0, 1 - pressureSpreadHpa / NO_CONFIDENCE.pressureHpa);
  return Math.round((0.6 * wind + 0.4 * pressure) * 100) / 100;
}

/** Compares the models hour by hour. */
export function computeModelSpreads({ times, models }: ModelComparison): ModelSpreadRow[] {
  return times.map((time, hour) => {
    const knownValues = (field: ModelField) =>
      models.flatMap((model: ModelSeries) => model[field][hour] ?? []);
    const wind = modelSpreadStats(knownValues('windSpeed'));
    const pressure = modelSpreadStats(knownValues('pressure'));
    const isComparable = wind && pressure && wind.count > 1 && pressure.count > 1;
    return {
      time,
      wind,
      gust: modelSpreadStats(knownValues('windGust')),
      pressure,
      windDir: circularSpread(knownValues('windDir')),
      confidence: isComparable ? modelAgreementConfidence(wind.spread, pressure.spread) : null,
    };
  });
}

/** The signal colour of a confidence. */
export const confidenceSignal = (confidence: number) =>
  confidence >= 0.7 ? 'good' : confidence >= 0.4 ? 'warn' : 'danger';
