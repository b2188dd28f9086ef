import { angleDiff, bracketIndex } from './breakpoints';

/**
 * A sea as the boat meets it: significant height in metres, period in seconds, and direction relative to the course, 0
 * for a head sea.
 */
export interface SeaOnCourse {
  hs: number;
  tp: number;
  relativeDir: number;
}

/** Sum and number of the speed ratios that were observed in one cell of the table. */
export interface DeratingObservationCell {
  sumRatio: number;
  count: number;
}

/** Speed in waves relative to the polar speed, by wave height, period and direction. */
export interface WaveDeratingTable {
  hs: number[];
  tp: number[];
  dir: number[];
  ratios: number[][][];
  observations: DeratingObservationCell[][][];
  totalObservations: number;
}

/** Breakpoints of the table: wave height in metres, period in seconds, and direction in degrees. */
export const WAVE_DERATING_HS_BINS = [0.5, 1, 1.5, 2, 3, 4];
export const WAVE_DERATING_TP_BINS = [5, 7, 9, 12, 16];
export const WAVE_DERATING_DIR_BINS = [0, 45, 90, 135, 180];

/** Wave height below which the boat loses no speed. */
export const CALM_SEA_M = 0.3;
/** Hull length that is assumed unless another one is given. */
export const REFERENCE_HULL_M = 12;

/** One factor for each 30 degrees, from ahead to astern. */
const WAVE_ANGLE_FACTORS = [1, 0.9, 0.7, 0.5, 0.3, 0.2];

/** Speed loss in waves from a direction, relative to the loss in a head sea: 1 from ahead, 0.2 from astern. */
export function waveAngleFactor(relativeDirDeg: number): number {
  const angle = angleDiff(relativeDirDeg, 0);
  return WAVE_ANGLE_FACTORS[Math.max(0, Math.ceil(angle / 30) - 1)] ?? 0.2;
}

/** Metres from crest to crest in deep water. */
export function deepWaterWavelength(periodS: number): number {
  return (9.81 * periodS ** 2) / (2 * Math.PI);
}

/**
 * Factor for the effect of the wave length on a hull: 1 for waves a little longer than the hull, which slow it most, and
 * towards 0 for much shorter or longer ones.
 */
export function hullResonance(periodS: number, hullM = REFERENCE_HULL_M): number {
  return Math.exp(-0.5 * ((deepWaterWavelength(periodS) / hullM - 1.25) / 0.5) ** 2);
}

/** Cache of the last result, for the whole program: the router tries many headings in the same sea. */
let lastLoss = { periodS: Number.NaN, hullM: Number.NaN, loss: 0 };

/** Speed loss in a head sea, in percent for each metre of height: 6 to 7.5 for a yacht, depending on the wave length. */
function lossPerMetre(periodS: number, hullM: number): number {
  if (periodS !== lastLoss.periodS || hullM !== lastLoss.hullM) {
    // 1 for a ship of 180 m, and 1.5 for every hull below 120 m, so for all yachts.
    const lengthFactor = Math.min(1.5, Math.max(0.5, 180 / hullM));
    const loss = 3 * (1.7 - 0.9 * 0.35) * lengthFactor * (1 + 0.2 * hullResonance(periodS, hullM));
    lastLoss = { periodS, hullM, loss };
  }
  return lastLoss.loss;
}

/** Speed in waves relative to the polar speed, 0.5 to 1, for an average boat. */
export function waveSpeedFactorModel(
  hs: number,
  periodS: number,
  relativeDirDeg: number,
  hullM = REFERENCE_HULL_M,
): number {
  if (hs <= CALM_SEA_M) return 1;
  return 1 - Math.min(50, lossPerMetre(periodS, hullM) * hs * waveAngleFactor(relativeDirDeg)) / 100;
}

/** Share of the speed that is lost in waves, 0 to 0.5. */
export function waveSpeedLossFraction(
  hs: number,
  periodS: number,
  encounterDeg: number,
  hullM = REFERENCE_HULL_M,
): number {
  return 1 - waveSpeedFactorModel(hs, periodS, encounterDeg, hullM);
}

/** A table without observations, filled from the model. */
export function createWaveDeratingTable(): WaveDeratingTable {
  const cells = <T>(cell: (hs: number, tp: number, dir: number) => T) =>
    WAVE_DERATING_HS_BINS.map((hs) =>
      WAVE_DERATING_TP_BINS.map((tp) => WAVE_DERATING_DIR_BINS.map((dir) => cell(hs, tp, dir))),
    );
  return {
    hs: [...WAVE_DERATING_HS_BINS],
    tp: [...WAVE_DERATING_TP_BINS],
    dir: [...WAVE_DERATING_DIR_BINS],
    ratios: cells((hs, tp, dir) => waveSpeedFactorModel(hs, tp, dir)),
    observations: cells(() => ({ sumRatio: 0, count: 0 })),
    totalObservations: 0,
  };
}

function nearestIndex(bins: readonly number[], value: number): number {
  const gaps = bins.map((bin) => Math.abs(bin - value));
  return gaps.indexOf(Math.min(...gaps));
}

/** Indices of the table cell that an observation belongs to. */
export function waveDeratingBinIndices({ hs, tp, relativeDir }: SeaOnCourse) {
  return {
    hsIndex: nearestIndex(WAVE_DERATING_HS_BINS, hs),
    tpIndex: nearestIndex(WAVE_DERATING_TP_BINS, tp),
    dirIndex: nearestIndex(WAVE_DERATING_DIR_BINS, angleDiff(relativeDir, 0)),
  };
}

/** Speed in waves relative to the polar speed, 0.5 to 1, interpolated from a boat's own table. */
export function interpolateWaveDerating(table: WaveDeratingTable, sea: SeaOnCourse): number {
  if (sea.hs < CALM_SEA_M) return 1;
  const hs = bracketIndex(table.hs, sea.hs);
  const tp = bracketIndex(table.tp, sea.tp);
  const dir = bracketIndex(table.dir, angleDiff(sea.relativeDir, 0));
  const ratio = (i: number, j: number, k: number) => table.ratios[i]?.[j]?.[k] ?? 1;
  if (hs.low === hs.high && tp.low === tp.high && dir.low === dir.high) return ratio(hs.low, tp.low, dir.low);
  const mix = (low: number, high: number, fraction: number) => low + (high - low) * fraction;
  const inDirection = (i: number, j: number) =>
    mix(ratio(i, j, dir.low), ratio(i, j, dir.high), dir.fraction);
  const inPeriod = (i: number) => mix(inDirection(i, tp.low), inDirection(i, tp.high), tp.fraction);
  return Math.min(1, Math.max(0.5, mix(inPeriod(hs.low), inPeriod(hs.high), hs.fraction)));
}

/** Speed in waves relative to the polar speed: from the boat's own table if there is one, otherwise from the model. */
export function waveSpeedFactor(table: WaveDeratingTable | undefined, sea: SeaOnCourse): number {
  if (sea.hs < CALM_SEA_M) return 1;
  return table ? interpolateWaveDerating(table, sea) : waveSpeedFactorModel(sea.hs, sea.tp, sea.relativeDir);
}
