import { angleBetween, directionOf, RAD } from '../../../common/angles';
import type { ModelComparison, ModelField, ModelSeries } from './modelComparison';

/** How far the models lie apart, of those that have a value. */
export interface SpreadStats {
  min: number;
  max: number;
  mean: number;
  spread: number;
  count: number;
}

/** How the models agree in one hour; null where none has a value. */
export interface ModelSpreadRow {
  time: number;
  wind: SpreadStats | null;
  gust: SpreadStats | null;
  pressure: SpreadStats | null;
  windDir: { mean: number; spread: number } | null;
  /** From 0 to 1; null where fewer than two models speak: nobody agrees with himself. */
  confidence: number | null;
}

export function modelSpreadStats(values: readonly number[]): SpreadStats | null {
  if (values.length === 0) return null;
  const min = Math.min(...values);
  const max = Math.max(...values);
  const mean = values.reduce((sum, value) => sum + value, 0) / values.length;
  return { min, max, mean, spread: max - min, count: values.length };
}

/** The mean of directions, and how far the one that lies furthest off it is away. */
export function circularSpread(directions: readonly number[]): { mean: number; spread: number } | null {
  if (directions.length === 0) return null;
  const sum = (of: (rad: number) => number) => directions.reduce((all, deg) => all + of(deg * RAD), 0);
  const mean = directionOf(sum(Math.sin), sum(Math.cos));
  const away = directions.map((deg) => angleBetween(deg, mean));
  return { mean, spread: Math.max(...away) };
}

/** Differences at which the models are of no use together. */
const NO_CONFIDENCE = { windKn: 20, pressureHpa: 10 };

export function modelAgreementConfidence(windSpreadKn: number, pressureSpreadHpa: number): number {
  const wind = Math.max(0, 1 - windSpreadKn / NO_CONFIDENCE.windKn);
  const pressure = Math.max(0, 1 - pressureSpreadHpa / NO_CONFIDENCE.pressureHpa);
  return Math.round((0.6 * wind + 0.4 * pressure) * 100) / 100;
}

export function computeModelSpreads({ times, models }: ModelComparison): ModelSpreadRow[] {
  return times.map((time, hour) => {
    const known = (field: ModelField) => models.flatMap((model: ModelSeries) => model[field][hour] ?? []);
    const wind = modelSpreadStats(known('windSpeed'));
    const pressure = modelSpreadStats(known('pressure'));
    const isComparable = wind && pressure && wind.count > 1 && pressure.count > 1;
    return {
      time,
      wind,
      gust: modelSpreadStats(known('windGust')),
      pressure,
      windDir: circularSpread(known('windDir')),
      confidence: isComparable ? modelAgreementConfidence(wind.spread, pressure.spread) : null,
    };
  });
}

/** Good, doubtful or bad, as everything that tells of the models' agreement paints it. */
export const confidenceSignal = (confidence: number) =>
  confidence >= 0.7 ? 'good' : confidence >= 0.4 ? 'warn' : 'danger';
