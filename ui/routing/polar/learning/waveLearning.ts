import {
  type SeaOnCourse,
  type WaveDeratingTable,
  waveDeratingBinIndices,
  waveSpeedFactorModel,
} from '../waveDerating';

/** Observations from which a cell is believed alone. */
const WAVE_DERATING_FULL_WEIGHT_COUNT = 8;
const [LEAST_RATIO, MOST_RATIO] = [0.1, 1.5];

/** The table after another observed share of speed. */
export function updateWaveDerating(
  table: WaveDeratingTable,
  wave: SeaOnCourse,
  ratio: number,
): WaveDeratingTable {
  const { hsIndex: i, tpIndex: j, dirIndex: k } = waveDeratingBinIndices(wave);
  const before = table.observations[i]?.[j]?.[k] ?? { sumRatio: 0, count: 0 };
  const sumRatio = before.sumRatio + Math.min(MOST_RATIO, Math.max(LEAST_RATIO, ratio));
  const count = before.count + 1;
  const weight = Math.min(1, count / WAVE_DERATING_FULL_WEIGHT_COUNT);
  const model = waveSpeedFactorModel(table.hs[i] ?? 0, table.tp[j] ?? 0, table.dir[k] ?? 0);
  const withCell = <T>(cube: T[][][], cell: T) =>
    cube.with(i, (cube[i] ?? []).with(j, (cube[i]?.[j] ?? []).with(k, cell)));
  return {
    ...table,
    ratios: withCell(table.ratios, model * (1 - weight) + (sumRatio / count) * weight),
    observations: withCell(table.observations, { sumRatio, count }),
    totalObservations: table.totalObservations + 1,
  };
}

export interface WaveDeratingStatistics {
  /** Percent of the cells with an observation, and with enough of them. */
  coverage: number;
  confidence: number;
  /** Observed share of speed; 1 without any. */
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
