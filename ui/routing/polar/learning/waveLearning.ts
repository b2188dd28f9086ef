import {
  type SeaOnCourse,
  type WaveDeratingTable,
  waveDeratingBinIndices,
  waveSpeedFactorModel,
} from '../waveDerating';

/** From this number of observations on, a cell holds their mean. With fewer, it is mixed with `waveSpeedFactorModel`. */
const WAVE_DERATING_FULL_WEIGHT_COUNT = 8;
const MIN_RATIO = 0.1;
const MAX_RATIO = 1.5;

/**
 * Adds an observation to the learned table of the speed in waves, which has a cell for each wave height, period and direction.
 * `ratio` is the speed in waves relative to the polar speed.
 */
export function updateWaveDerating(
  table: WaveDeratingTable,
  wave: SeaOnCourse,
  ratio: number,
): WaveDeratingTable {
  const { hsIndex: i, tpIndex: j, dirIndex: k } = waveDeratingBinIndices(wave);
  const cell = table.observations[i]?.[j]?.[k] ?? { sumRatio: 0, count: 0 };
  const sumRatio = cell.sumRatio + Math.min(MAX_RATIO, Math.max(MIN_RATIO, ratio));
  const count = cell.count + 1;
  const weight = Math.min(1, count / WAVE_DERATING_FULL_WEIGHT_COUNT);
  const model = waveSpeedFactorModel(table.hs[i] ?? 0, table.tp[j] ?? 0, table.dir[k] ?? 0);
  const withValue = <T>(cube: T[][][], value: T) =>
    cube.with(i, (cube[i] ?? []).with(j, (cube[i]?.[j] ?? []).with(k, value)));
  return {
    ...table,
    ratios: withValue(table.ratios, model * (1 - weight) + (sumRatio / count) * weight),
    observations: withValue(table.observations, { sumRatio, count }),
    totalObservations: table.totalObservations + 1,
  };
}

export interface WaveDeratingStatistics {
  /** Percentage of cells with an observation. */
  coverage: number;
  /** Percentage of cells with enough observations to replace the model. */
  confidence: number;
  /** Mean speed in waves relative to the polar speed; 1 without observations. */
  meanRatio: number;
}

export function waveDeratingStatistics({ observations }: WaveDeratingTable): WaveDeratingStatistics {
  const cells = observations.flat(2);
  const observed = cells.filter(({ count }) => count > 0);
  const isFull = ({ count }: { count: number }) => count >= WAVE_DERATING_FULL_WEIGHT_COUNT;
  const sum = observed.reduce((total, { sumRatio, count }) => total + sumRatio / count, 0);
  return {
    coverage: (100 * observed.length) / cells.length,
    confidence: (100 * cells.filter(isFull).length) / cells.length,
    meanRatio: observed.length > 0 ? sum / observed.length : 1,
  };
}
