import { angleDiff } from '../breakpoints';
import { type Polar, polarSpeed } from '../polar';
import { CALM_SEA_M, createWaveDeratingTable } from '../waveDerating';
import { basePolarOf, type LearnedPolar, type PolarObservationCell } from './learnedPolar';
import { extractPolarSamples, type SailedEntry } from './polarSamples';
import { updateWaveDerating } from './waveLearning';

/** Factor by which a logged speed may exceed the polar. Higher speeds are measuring errors. */
const POLAR_OUTLIER_FACTOR = 2;
/** From this number of observations on, a cell shows their mean and no longer the base polar. */
export const POLAR_CELL_FULL_WEIGHT_COUNT = 5;

/** The learned polar before anything is learned. It has the speeds of the base polar. */
function emptyRecord(base: Polar): LearnedPolar {
  const { name, tws, twa, speeds, boatSpecs } = base;
  return {
    name: `${name} (AI Learned)`,
    tws,
    twa,
    speeds,
    basePolarName: name,
    baseSpeeds: speeds,
    ...(boatSpecs && { boatSpecs }),
    observations: twa.map(() => tws.map(() => ({ sumSpeed: 0, count: 0, sumWaveHeight: 0, waveCount: 0 }))),
    totalObservations: 0,
    crossingsUsed: 0,
    crossings: [],
    lastUpdated: '',
    avgEfficiency: 100,
    waveDerating: createWaveDeratingTable(),
  };
}

function nearestAxisIndex(axis: readonly number[], value: number): number {
  const gaps = axis.map((breakpoint) => Math.abs(breakpoint - value));
  return gaps.indexOf(Math.min(...gaps));
}

/** A logged passage. */
export interface Crossing {
  sessionId: string;
  entries: readonly SailedEntry[];
}

/**
 * Updates a learned polar with a crossing: first its speeds in flat water, then the speed lost in waves. Null if no entry is usable.
 * `previous` must have the same base polar.
 */
export function learnPolarFromCrossing(
  { sessionId, entries }: Crossing,
  basePolar: Polar,
  previous: LearnedPolar | null,
  nowMs: number,
): LearnedPolar | null {
  const record = previous ?? emptyRecord(basePolar);
  const base = basePolarOf(record);
  const observations = record.observations.map((row) => row.map((cell) => ({ ...cell })));
  const samples = extractPolarSamples(entries, { ...base, waveDerating: record.waveDerating }).flatMap(
    (sample) => {
      const [row, column] = [nearestAxisIndex(base.twa, sample.twa), nearestAxisIndex(base.tws, sample.tws)];
      const baseKn = base.speeds[row]?.[column] ?? 0;
      const cell = observations[row]?.[column];
      // `flatSpeed` is the measured `boatSpeed`, corrected to flat water.
      const ratio = sample.flatSpeed / polarSpeed(base, sample.twa, sample.tws);
      if (!cell || baseKn <= 0 || !(ratio <= POLAR_OUTLIER_FACTOR)) return [];
      // Scaled to the cell's angle: a speed at 37° fits neither the row for 30° nor the much faster one for 45°.
      cell.sumSpeed += ratio * baseKn;
      cell.count += 1;
      cell.sumWaveHeight += sample.waveHeight;
      cell.waveCount += 1;
      return [{ ...sample, cell }];
    },
  );
  if (samples.length === 0) return null;

  const speeds = base.speeds.map((row, i) =>
    row.map((speed, j) => blended(speed, observations[i]?.[j] as PolarObservationCell)),
  );
  let { waveDerating } = record;
  for (const { cell, twa, tws, boatSpeed, waveHeight, wavePeriod, waveDirection, courseBearing } of samples) {
    // The loss in waves can be computed only when the boat's speed in flat water is known well.
    if (cell.count < POLAR_CELL_FULL_WEIGHT_COUNT || waveHeight < CALM_SEA_M || !wavePeriod) continue;
    const relativeDir = waveDirection === null ? 90 : angleDiff(courseBearing, waveDirection);
    const ratio = boatSpeed / polarSpeed({ ...base, speeds }, twa, tws);
    waveDerating = updateWaveDerating(waveDerating, { hs: waveHeight, tp: wavePeriod, relativeDir }, ratio);
  }
  const efficiencies = observations.flatMap((row, i) =>
    row.flatMap(({ count, sumSpeed }, j) => {
      const speed = base.speeds[i]?.[j] ?? 0;
      return count > 0 && speed > 0 ? [(100 * sumSpeed) / count / speed] : [];
    }),
  );
  return {
    ...record,
    speeds,
    observations,
    waveDerating,
    totalObservations: record.totalObservations + samples.length,
    crossingsUsed: record.crossingsUsed + 1,
    crossings: [...record.crossings, sessionId],
    lastUpdated: new Date(nowMs).toISOString(),
    avgEfficiency: efficiencies.reduce((sum, percent) => sum + percent, 0) / efficiencies.length,
  };
}

/** The speed of a cell: the base polar's, replaced by the observed mean as observations come in. */
function blended(baseKn: number, { sumSpeed, count }: PolarObservationCell): number {
  if (count === 0) return baseKn;
  const weight = Math.min(1, count / POLAR_CELL_FULL_WEIGHT_COUNT);
  return baseKn * (1 - weight) + (sumSpeed / count) * weight;
}

/** Percentage of cells with at least this many observations. */
export function learnedShare({ observations }: LearnedPolar, atLeast: number): number {
  const cells = observations.flat();
  return (100 * cells.filter(({ count }) => count >= atLeast).length) / cells.length;
}
