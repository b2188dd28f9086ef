import { angleDiff } from '../breakpoints';
import { type Polar, polarSpeed } from '../polar';
import { CALM_SEA_M, createWaveDeratingTable } from '../waveDerating';
import { basePolarOf, type LearnedPolar, type PolarObservationCell } from './learnedPolar';
import { extractPolarSamples, type SailedEntry } from './polarSamples';
import { updateWaveDerating } from './waveLearning';

/** Who is faster than this times the polar was logged wrongly. */
const POLAR_OUTLIER_FACTOR = 2;
/** Observations from which a cell is believed alone. */
export const POLAR_CELL_FULL_WEIGHT_COUNT = 5;

/** A record that has learned nothing yet. */
function begun(base: Polar): LearnedPolar {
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
  const gaps = axis.map((at) => Math.abs(at - value));
  return gaps.indexOf(Math.min(...gaps));
}

export interface Crossing {
  sessionId: string;
  entries: readonly SailedEntry[];
}

/** The polar corrected by a crossing; null when no entry of it says anything. `previous` must be of the same base. */
export function learnPolarFromCrossing(
  { sessionId, entries }: Crossing,
  basePolar: Polar,
  previous: LearnedPolar | null,
  nowMs: number,
): LearnedPolar | null {
  const before = previous ?? begun(basePolar);
  const base = basePolarOf(before);
  const observations = before.observations.map((row) => row.map((cell) => ({ ...cell })));
  const samples = extractPolarSamples(entries, { ...base, waveDerating: before.waveDerating }).flatMap(
    (sample) => {
      const [row, column] = [nearestAxisIndex(base.twa, sample.twa), nearestAxisIndex(base.tws, sample.tws)];
      const possible = base.speeds[row]?.[column] ?? 0;
      const cell = observations[row]?.[column];
      const share = sample.flatSpeed / polarSpeed(base, sample.twa, sample.tws);
      if (!cell || possible <= 0 || !(share <= POLAR_OUTLIER_FACTOR)) return [];
      // Between 30° and 45° speeds differ by half: what she made at 37° is no speed for either.
      cell.sumSpeed += share * possible;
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
  let { waveDerating } = before;
  for (const { cell, twa, tws, boatSpeed, waveHeight, wavePeriod, waveDirection, courseBearing } of samples) {
    // Until her speed in flat water is known, the sea would be blamed for a slow boat.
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
    ...before,
    speeds,
    observations,
    waveDerating,
    totalObservations: before.totalObservations + samples.length,
    crossingsUsed: before.crossingsUsed + 1,
    crossings: [...before.crossings, sessionId],
    lastUpdated: new Date(nowMs).toISOString(),
    avgEfficiency: efficiencies.reduce((sum, percent) => sum + percent, 0) / efficiencies.length,
  };
}

function blended(baseKn: number, { sumSpeed, count }: PolarObservationCell): number {
  if (count === 0) return baseKn;
  const weight = Math.min(1, count / POLAR_CELL_FULL_WEIGHT_COUNT);
  return baseKn * (1 - weight) + (sumSpeed / count) * weight;
}

/** Percent of the table's cells with so many observations. */
export function learnedShare({ observations }: LearnedPolar, atLeast: number): number {
  const cells = observations.flat();
  return (100 * cells.filter(({ count }) => count >= atLeast).length) / cells.length;
}
